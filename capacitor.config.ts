import type { CapacitorConfig } from '@capacitor/cli';

const config: CapacitorConfig = {
  appId: 'com.tarvo.mobile',
  appName: 'Tarvo Mobile',
  webDir: 'dist/tarvo-mobile',
  server: {
    // The servers on a customer's own network speak plain HTTP, which a page that came by HTTPS may not ask.
    androidScheme: 'http',
    cleartext: true,
  },
  plugins: {
    // The app hides it when its first screen is there.
    SplashScreen: { launchAutoHide: false },
  },
};

export default config;
