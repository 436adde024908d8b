import { Injectable } from '@angular/core';
import { Capacitor, registerPlugin } from '@capacitor/core';

interface RatingPrompt {
  language: string;
  appName: string;
  iosAppId: string;
  androidStoreUrl: string;
  /** How often the app must have been used before it asks by itself. */
  usesUntilPrompt: number;
  /** Asks at once, whatever the count. */
  force: boolean;
}

/** The prompt for a rating in the app store, as the native shell offers it; it counts the uses. */
interface AppRatingPlugin {
  prompt(options: RatingPrompt): Promise<void>;
}

@Injectable({ providedIn: 'root' })
export class AppRating {
  /** Does nothing where there is no store, as in a browser. */
  async prompt(options: RatingPrompt): Promise<void> {
    if (Capacitor.isPluginAvailable('AppRating')) await registerPlugin<AppRatingPlugin>('AppRating').prompt(options);
  }
}
