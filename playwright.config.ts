import { defineConfig } from '@playwright/test';
import { findChromium } from './scripts/chromium.mjs';

const ci = Boolean(process.env['CI']);

export default defineConfig({
  testDir: 'e2e',
  outputDir: 'test-results/journeys',
  reporter: [['list'], ['json', { outputFile: 'test-results/journeys.json' }]],
  fullyParallel: true,
  workers: 4,
  forbidOnly: ci,
  retries: ci ? 1 : 0,
  // A busy machine takes its time.
  timeout: 180_000,
  expect: { timeout: 20_000 },
  use: {
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    locale: 'en-GB',
    trace: 'on-first-retry',
    actionTimeout: 20_000,
    launchOptions: { executablePath: findChromium(), args: ['--disable-quic'] },
  },
});
