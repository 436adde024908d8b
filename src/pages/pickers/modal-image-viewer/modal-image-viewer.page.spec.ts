/*
 * Opens the image viewer on the second picture of a mixed list and follows its file through a
 * failed fetch, a retry and a repeated call. The fake server first answers with an error, which
 * the viewer must report without blocking the slide. Once the picture is there, asking again sends
 * no request.
 */
import { TestBed } from '@angular/core/testing';
import { DialogProvider } from '../../../providers/dialog-provider';
import { OpenPage } from '../../../providers/navigation/open-page';
import { FakeServer } from '../../../testing/fake-server';
import '../../../components/icons';
import { ModalImageViewerPage } from './modal-image-viewer.page';

it('shows the pictures of a list from the tapped one on, and fetches each until it has it', async () => {
  // Object.assign puts the two stubs on the real URL class, which still parses addresses as
  // before.
  vi.stubGlobal('URL', Object.assign(URL, { createObjectURL: () => 'blob:picture', revokeObjectURL: () => undefined }));
  const fake = new FakeServer().on('GET /tarvo/api/v1/files/attachments/3', { error: { code: 500, message: 'Busy' } });
  const report = vi.spyOn(DialogProvider.prototype, 'handle_error').mockReturnValue();
  const attachments = [
    { id: 1, name: 'Manual.pdf', ext: 'pdf' },
    { id: 2, name: 'Leak.png', ext: 'png' },
    { id: 3, name: 'Pump.jpg', ext: 'jpg' },
    { id: 4, name: 'Plate.JPG', ext: 'JPG' },
  ];
  const page = new OpenPage('ModalImageViewerPage', { attachments, id: 3 }, false);
  TestBed.configureTestingModule({ providers: [{ provide: OpenPage, useValue: page }] });
  const fixture = TestBed.createComponent(ModalImageViewerPage);
  fixture.detectChanges();
  const viewer = fixture.componentInstance;
  // Position 1 counts among the slides, not the attachments, where the tapped file is at 2.
  expect([viewer.slides.map(({ attachment }) => attachment.id), viewer.current]).toEqual([[2, 3], 1]);

  const slide = viewer.slides[1];
  await vi.waitFor(() => expect(report).toHaveBeenCalledOnce());
  expect(slide).toMatchObject({ path: '', downloading: false });

  fake.on('GET /tarvo/api/v1/files/attachments/3', new Response('picture'));
  await viewer.loadAttachFromServer(slide);
  await viewer.loadAttachFromServer(slide);
  expect(slide.path).toBe('blob:picture');
  // The failed fetch and the successful one; the last call returned at the path check.
  expect(fake.requests).toHaveLength(2);
});
