import { defineConfig } from '@playwright/test';
import { once } from 'node:events';
import { createServer, type AddressInfo } from 'node:net';
import { findChromium } from './scripts/chromium.mjs';

/** Any free port, so that several work trees can run their journeys at once. The workers inherit the choice. */
async function choosePort() {
  const probe = createServer().listen(0, '127.0.0.1');
  await once(probe, 'listening');
  const { port } = probe.address() as AddressInfo;
  probe.close();
  return String(port);
}

const port = (process.env['JOURNEY_PORT'] ??= await choosePort());
const ci = Boolean(process.env['CI']);

export default defineConfig({
  testDir: 'e2e',
  outputDir: 'test-results/journeys',
  reporter: [['list'], ['json', { outputFile: 'test-results/journeys.json' }]],
  fullyParallel: true,
  workers: 4,
  forbidOnly: ci,
  timeout: 60_000,
  expect: { timeout: 7_000 },
  use: {
    baseURL: `http://127.0.0.1:${port}`,
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    locale: 'en-GB',
    actionTimeout: 10_000,
    launchOptions: { executablePath: findChromium(), args: ['--disable-quic'] },
  },
  webServer: {
    command: 'node --import tsx demo-server/main.ts',
    url: `http://127.0.0.1:${port}`,
    env: { PORT: port, DEMO_CONTROLS: '1' },
    gracefulShutdown: { signal: 'SIGTERM', timeout: 2_000 },
  },
});
