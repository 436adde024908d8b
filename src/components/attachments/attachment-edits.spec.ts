import { TestBed } from '@angular/core/testing';
import { DialogProvider } from '../../providers/dialog-provider';
import { FakeServer } from '../../testing/fake-server';
import { AttachmentEdits } from './attachment-edits';

const MOBILE_FILES = '/tarvo/mobile/api/v1/files/attachments/';
const FILES = '/tarvo/api/v1/files/attachments/';
const file = (id: number) => ({ id, name: `${id}.pdf`, ext: 'pdf' });

describe('AttachmentEdits', () => {
  function open() {
    const dialogCtrl = TestBed.inject(DialogProvider);
    vi.spyOn(dialogCtrl, 'presentToast').mockResolvedValue();
    return {
      attachments: [file(1), file(2), file(3)],
      confirm: vi.spyOn(dialogCtrl, 'stdConfirm').mockResolvedValue(true),
      prompt: vi.spyOn(dialogCtrl, 'stdPrompt'),
      edits: TestBed.inject(AttachmentEdits),
    };
  }

  it('takes the right rows away when several are deleted at once', async () => {
    const { attachments, edits } = open();
    const rows = [...attachments];
    new FakeServer()
      .on(`DELETE ${MOBILE_FILES}`, { data: { rowCount: 1 } })
      .on(`DELETE ${MOBILE_FILES}3`, { data: { rowCount: 0 } });
    await Promise.all(rows.map((row) => edits.deleteAtt(row, attachments, 'sp')));
    expect(attachments).toEqual([file(3)]);
  });

  it.each([
    ['asset', `PATCH ${MOBILE_FILES}1`, { attachment_basename: 'Manual' }, 'Manual.pdf'],
    ['permit', `PATCH ${FILES}1`, { value: 'Manual' }, 'Manual'],
  ] as const)('gives a file of the kind "%s" a new name, but never an empty one', async (page, request, body, name) => {
    const { attachments, prompt, edits } = open();
    const server = new FakeServer().on(request, { data: {} });
    prompt.mockResolvedValue({ inputted_text: ' ' });
    await edits.renameAtt(attachments[0], page);
    expect(server.requests).toEqual([]);
    prompt.mockResolvedValue({ inputted_text: 'Manual' });
    await edits.renameAtt(attachments[0], page);
    expect(server.requests[0].body).toEqual(body);
    expect(attachments[0].name).toBe(name);
  });
});
