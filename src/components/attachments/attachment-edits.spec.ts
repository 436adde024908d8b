import { TestBed } from '@angular/core/testing';
import { Attachment, AttachmentPage } from '../../providers/records/attachment';
import { DialogProvider } from '../../providers/dialog-provider';
import { FakeServer } from '../../testing/fake-server';
import { LoadedRecord } from '../load-state/loaded-record';
import { AttachmentEdits } from './attachment-edits';

const MOBILE_FILES = '/tarvo/mobile/api/v1/files/attachments/';
const FILES = '/tarvo/api/v1/files/attachments/';
const file = (id: number): Attachment => ({ id, name: `${id}.pdf`, ext: 'pdf' });
const gone = { error: { code: 404, message: 'NOT_FOUND' } };

describe('AttachmentEdits', () => {
  let stored: Attachment[];
  let fake: FakeServer;
  let said: string[];

  async function open(page: AttachmentPage) {
    stored = [file(1), file(2), file(3)];
    said = [];
    fake = new FakeServer().on('DELETE', ({ path }: { path: string }) => {
      const id = Number(path.split('/').pop());
      if (!stored.some((row) => row.id === id)) return gone;
      stored = stored.filter((row) => row.id !== id);
      return { data: { rowCount: 1 } };
    });
    const dialogCtrl = TestBed.inject(DialogProvider);
    const say = async (text: string) => void said.push(text);
    vi.spyOn(dialogCtrl, 'presentToast').mockImplementation(say);
    vi.spyOn(dialogCtrl, 'stdAlert').mockImplementation(async (_, text) => {
      said.push(text);
      return true;
    });
    vi.spyOn(dialogCtrl, 'errorAlert').mockImplementation((code) => void said.push(`error ${code}`));
    const confirm = vi.spyOn(dialogCtrl, 'stdConfirm').mockResolvedValue(true);
    const record = TestBed.runInInjectionContext(
      () => new LoadedRecord(async () => ({ attachments: structuredClone(stored) })),
    );
    await record.load();
    return {
      of: { page, id: 7, record },
      names: () => record.value!.attachments.map(({ name }) => name),
      confirm,
      prompt: vi.spyOn(dialogCtrl, 'stdPrompt'),
      edits: TestBed.inject(AttachmentEdits),
    };
  }

  it('deletes several files one after the other, also one that somebody else has deleted', async () => {
    const { of: files, names, confirm, edits } = await open('sp');
    const rows = [...files.record.value!.attachments];
    stored = [file(1), file(3)];
    const deletions = [];
    for (const [at, row] of rows.entries()) {
      deletions.push(edits.delete(row, files));
      await vi.waitFor(() => expect(confirm).toHaveBeenCalledTimes(at + 1));
      await Promise.resolve();
    }
    await Promise.all(deletions);
    expect([names(), said]).toEqual([[], []]);
    expect(fake.seen(`DELETE ${MOBILE_FILES}`)).toHaveLength(2);
  });

  it('takes a file for deleted when only the answer was lost', async () => {
    const { of, names, edits } = await open('permit');
    fake.on('DELETE', () => {
      stored = stored.slice(1);
      return Promise.reject(new TypeError('Failed to fetch'));
    });
    await edits.delete(of.record.value!.attachments[0], of);
    expect([names(), said]).toEqual([['2.pdf', '3.pdf'], []]);
  });

  it.each([
    ['asset', `PATCH ${MOBILE_FILES}1`, { attachment_basename: 'Manual' }],
    ['permit', `PATCH ${FILES}1`, { value: 'Manual' }],
  ] as const)('gives a file of the kind "%s" a new name, but never an empty one', async (page, request, body) => {
    const { of, names, prompt, edits } = await open(page);
    fake.on(request, () => {
      stored[0].name = 'Manual.pdf';
      return { data: {} };
    });
    const [row] = of.record.value!.attachments;
    prompt.mockResolvedValue({ inputted_text: ' ' });
    await edits.rename(row, of);
    expect(fake.requests).toEqual([]);
    prompt.mockResolvedValue({ inputted_text: 'Manual' });
    await edits.rename(row, of);
    expect(fake.requests[0].body).toEqual(body);
    expect([names()[0], said]).toEqual(['Manual.pdf', ['SUCCESSFULLY_UPDATED']]);
  });

  it("takes a work order's file out of its list as soon as the server has it no more", async () => {
    const { edits } = await open('wo');
    const list = [...stored];
    stored = [file(2), file(3)];
    await Promise.all(list.slice(0, 2).map((row) => edits.deleteAtt(row, list)));
    expect([list, said]).toEqual([[file(3)], []]);
  });
});
