import { Draft } from './draft';

it('a draft stays changed when the user types while it is being saved', () => {
  const draft = new Draft({ name: '' });
  draft.value.name = 'sent';
  const saved = draft.saving();
  draft.value.name = 'typed since';
  saved();
  expect(draft.changed).toBe(true);
  draft.value.name = 'sent';
  expect(draft.changed).toBe(false);
  draft.load({ name: 'other' });
  expect(draft.changed).toBe(false);
});
