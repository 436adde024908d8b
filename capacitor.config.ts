import type { CapacitorConfig } from '@capacitor/cli';

const config: CapacitorConfig = {
  appId: 'com.tarvo.mobile',
  appName: 'Tarvo Mobile',
  webDir: 'dist/tarvo-mobile',
  server: {
    // The servers on a customer's own network speak plain HTTP, which a page that came by HTTPS may not ask.
    androidScheme: 'http',
    cleartext: true,
    errorPath: 'assets/old-web-view.html',
  },
  // The oldest one that the scripts are built for.
  android: { minWebViewVersion: 111 },
  plugins: {
    // The app hides it when its first screen is there. Where it can't start, the reason must not stay hidden.
    SplashScreen: { launchAutoHide: true, launchShowDuration: 10_000 },
    // Light text: the bar is dark blue. An iPhone takes all three anew whenever a screen of the system's closes.
    StatusBar: { style: 'DARK', overlaysWebView: false, backgroundColor: '#0084c1' },
    LocalNotifications: { smallIcon: 'ic_stat_tarvo', iconColor: '#016098' },
  },
};

export default config;
