import { encrypt } from './community-provider';

it('enciphers the sign-on record byte for byte as the community site expects it', async () => {
  const record = { name: 'u1', email: 'u1@c.test', phone: '' };
  expect(await encrypt(JSON.stringify(record), '170000ABCDEFGHIJ')).toBe(
    'aDRQUWFFeGh4OFl6RFliRUE4cGJwNkF3Z0xXbnBadHhINjVFbFZYRkY5MStNV0lHNlpQbWJpYWIva3pySHlmaUtzNmxCZ2thdzNRU2pITnh2aFRJT0lLT0p2dUptM3h2VTVkVFA2L3p3WmM9',
  );
});
