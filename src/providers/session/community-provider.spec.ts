import { encrypt } from './community-provider';

// Made with OpenSSL. The second one has to be padded.
it.each([
  [
    { name: 'u1', email: 'u1@c.test', phone: '' },
    'aDRQUWFFeGh4OFl6RFliRUE4cGJwNkF3Z0xXbnBadHhINjVFbFZYRkY5MStNV0lHNlpQbWJpYWIva3pySHlmaUtzNmxCZ2thdzNRU2pITnh2aFRJT0lLT0p2dUptM3h2VTVkVFA2L3p3WmM9',
  ],
  [
    { name: '维修达人 "Jo"', email: 'wn-101723@c.test', phone: '' },
    'aDRQUWFFeGh4OFl6RFliRUE4cGJwMk84WW9uZXJjM2pZY1IvL3Z4THU4RVhMSmVYWVAxd05YWkxhbHg3R2FjRVdUaG9ILzZaUXhZVUE4NFFmQkRBWUFOcW9lY3d1cWZNcDZmMUxJMXdjblcraFYxbjgrZ3VtK3BINVBKbTRMaEUxanZ3aVlCcGwvSFNVWDZJVmpMd0ltdTFybFVWZS83WHVJRUp6ZTVRclIwPQ==',
  ],
])('enciphers the sign-on record of $name byte for byte as the community site expects it', async (record, link) => {
  expect(await encrypt(JSON.stringify(record), '170000ABCDEFGHIJ')).toBe(link);
});
