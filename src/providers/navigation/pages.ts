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

/** What each of several screens takes: whoever opens one of them without knowing which has to suit them all. */
type Suited<Name extends PageName> = (Name extends PageName ? (params: ParamsOf<Name>) => void : never) extends (
  params: infer Params extends object,
) => void
  ? Params
  : never;

/** The parameters after a screen's name: they may be left out where the screen needs none. */
export type Given<Name extends PageName> =
  Record<string, never> extends Suited<Name> ? [params?: Suited<Name>] : [params: Suited<Name>];

/** A screen with what it is given, for tables of screens and whatever else chooses one: `Navigation.open` takes it. */
export type Destination<Name extends PageName = PageName> = {
  [One in Name]: Record<string, never> extends ParamsOf<One>
    ? { page: One; params?: ParamsOf<One> }
    : { page: One; params: ParamsOf<One> };
}[Name];

/** For a screen that openers know by different members: it may read them all. */
export type Either<A, B> =
  | (A & { [Member in Exclude<keyof B, keyof A>]?: undefined })
  | (B & { [Member in Exclude<keyof A, keyof B>]?: undefined });
