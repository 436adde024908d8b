/** What a screen is given when it is opened, and what it gives back when it closes as a modal. */
export interface Opening<Params extends object = Record<string, never>, Result = undefined> {
  params: Params;
  result: Result;
}

/**
 * All screens by their names. Each adds itself beside its class, so that whoever opens it is held to what it takes and
 * knows what it returns:
 *
 *     declare module '../../../providers/navigation/pages' {
 *       interface Pages {
 *         ModalSearchAssetPage: Opening<{ q?: string }, CodeName>;
 *       }
 *     }
 */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type
export interface Pages {}

export type PageName = keyof Pages;
export type ParamsOf<Name extends PageName> = Pages[Name]['params'];
export type ResultOf<Name extends PageName> = Pages[Name]['result'];

/** The parameters after a screen's name: they may be left out where the screen needs none. */
export type Given<Name extends PageName> =
  Record<string, never> extends ParamsOf<Name> ? [params?: ParamsOf<Name>] : [params: ParamsOf<Name>];

/** For a screen that openers know by different members: it may read them all. */
export type Either<A, B> =
  | (A & { [Member in Exclude<keyof B, keyof A>]?: undefined })
  | (B & { [Member in Exclude<keyof A, keyof B>]?: undefined });
