import { defineConfig } from '@playwright/test';
import { findChromium } from './scripts/chromium.mjs';

const ci = Boolean(process.env['CI']);
const isSlow = Boolean(process.env['ANSWER_DELAY'] || process.env['CPU_SLOWDOWN']);
// A busy machine takes its time.
const [LONGEST_JOURNEY, PATIENCE] = isSlow ? [900_000, 60_000] : [180_000, 20_000];

export default defineConfig({
  testDir: 'e2e',
  outputDir: 'test-results/journeys',
  reporter: [['list'], ['json', { outputFile: 'test-results/journeys.json' }]],
  fullyParallel: true,
  workers: 4,
  forbidOnly: ci,
  retries: ci ? 1 : 0,
  timeout: LONGEST_JOURNEY,
  expect: { timeout: PATIENCE },
  use: {
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    locale: 'en-GB',
    trace: 'on-first-retry',
    actionTimeout: PATIENCE,
    launchOptions: { executablePath: findChromium(), args: ['--disable-quic'] },
  },
});
