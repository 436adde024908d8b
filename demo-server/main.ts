import { accounts, PASSWORD } from './plant/people';
import { createDemoServer } from './server';

const { port } = await createDemoServer({
  port: Number(process.env['PORT'] ?? 8100),
  controls: process.env['DEMO_CONTROLS'] === '1',
});

console.log(`http://localhost:${port}`);
for (const { email, who } of accounts) console.log(`${email.padEnd(22)}${PASSWORD}  ${who}`);
