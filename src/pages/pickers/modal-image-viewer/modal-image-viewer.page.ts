/*
 * Shows a record's pictures in a track that scrolls sideways and loads each one when the user gets
 * to it. The constructor loads the tapped slide; after layout the track is scrolled to it, and
 * slideChanged then turns the scroll position back into an index. loadAttachFromServer takes a
 * file with an id from the server and others from the device, and puts the address into the slide.
 * Object URLs made on the way are released when the page is destroyed.
 */
import { AfterViewInit, Component, ElementRef, inject, OnDestroy, viewChild } from '@angular/core';
import { SCREEN_PARTS } from '../../../components/screen-parts';
import { AppControl } from '../../../platform/app-control';
import { Attachment, isPicture } from '../../../providers/records/attachment';
import { AttachmentProvider } from '../../../providers/records/attachment-provider';
import { DialogProvider } from '../../../providers/dialog-provider';
import { API, EamServer } from '../../../providers/server/eam-server';
import { Navigation } from '../../../providers/navigation/navigation';
import { pageParams } from '../../../providers/navigation/open-page';
import { ZoomPicture } from '../zoom-picture';
import type { Opening } from '../../../providers/navigation/pages';

declare module '../../../providers/navigation/pages' {
  interface Pages {
    ModalImageViewerPage: Opening<Params>;
  }
}

interface Params {
  attachments: Attachment[];
  /** The picture to start with; one that is still on the device has no `id` and goes by its name. */
  id?: number;
  name: string;
}

interface Slide {
  attachment: Attachment;
  /** Where it is shown from; empty until it is there. */
  path: string;
  downloading: boolean;
}

/** Drawn in black ink on nothing. */
const SIGNATURES = ['Authorisation.png', 'Acceptance.png'];

/** Pages through the pictures among a record's files; each is fetched when it is reached. */
@Component({
  selector: 'page-modal-image-viewer',
  imports: [SCREEN_PARTS, ZoomPicture],
  templateUrl: './modal-image-viewer.page.html',
  styleUrls: ['../picture-screen.css', './modal-image-viewer.page.css'],
})
export class ModalImageViewerPage implements AfterViewInit, OnDestroy {
  private readonly app = inject(AppControl);
  private readonly attCtrl = inject(AttachmentProvider);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly navigation = inject(Navigation);
  private readonly server = inject(EamServer);
  private readonly params = pageParams<'ModalImageViewerPage'>();
  private readonly track = viewChild.required<ElementRef<HTMLElement>>('track');

  readonly slides: Slide[] = (this.params.attachments ?? [])
    .filter(isPicture)
    .map((attachment) => ({ attachment, path: '', downloading: false }));
  /**
   * findIndex gives -1 when no picture matches, which would point before the list; Math.max turns
   * it into the first slide.
   */
  current = Math.max(
    0,
    this.slides.findIndex(({ attachment }) => this.isTapped(attachment)),
  );
  private isClosed = false;

  constructor() {
    void this.loadAttachFromServer(this.slides[this.current]);
  }

  ngAfterViewInit(): void {
    // The screen has no width before it is laid out.
    requestAnimationFrame(() => {
      const track = this.track().nativeElement;
      track.scrollLeft = this.current * track.clientWidth;
    });
  }

  ionViewWillEnter(): void {
    void this.app.colourStatusBar('#000000');
  }

  ionViewWillLeave(): void {
    void this.app.colourStatusBar();
  }

  /**
   * Rounding picks the nearest slide: at a width of 400, a scroll position of 750 gives 1.875 and
   * so slide 2. Positions that round to the current slide or to none are ignored, so repeated
   * scroll events don't start the load again.
   */
  slideChanged(): void {
    const { scrollLeft, clientWidth } = this.track().nativeElement;
    const reached = Math.round(scrollLeft / clientWidth);
    if (reached === this.current || !this.slides[reached]) return;
    this.current = reached;
    void this.loadAttachFromServer(this.slides[reached]);
  }

  /**
   * Does nothing for a missing slide, which an empty list gives, or for one that is loaded or
   * loading. A failure leaves the path empty, so reaching the slide again tries once more.
   */
  async loadAttachFromServer(slide: Slide | undefined): Promise<void> {
    if (!slide || slide.path || slide.downloading) return;
    const { id, name } = slide.attachment;
    slide.downloading = true;
    try {
      const path =
        id === undefined
          ? await this.attCtrl.pathForImage(name)
          : URL.createObjectURL(await this.server.file(`${API}/files/attachments/${id}`, { timeout: 10_000 }));
      // The page may be destroyed during the wait; ngOnDestroy has then already run and would miss
      // this address.
      if (this.isClosed) URL.revokeObjectURL(path);
      else slide.path = path;
    } catch (failure) {
      if (!this.isClosed) this.dialogCtrl.handle_error(failure);
    } finally {
      slide.downloading = false;
    }
  }

  openAttachment(): void {
    const { attachment } = this.slides[this.current];
    if (attachment.id === undefined) void this.attCtrl.openAttachement(attachment);
    else void this.attCtrl.downloadAttachment(attachment);
  }

  slideClick(): void {
    this.dismiss();
  }

  dismiss(): void {
    void this.navigation.closePage(this);
  }

  ngOnDestroy(): void {
    this.isClosed = true;
    for (const { path } of this.slides) if (path) URL.revokeObjectURL(path);
  }

  protected isSignature({ name }: Attachment): boolean {
    return SIGNATURES.includes(name);
  }

  /**
   * Two files on the device both have an undefined id, so equal ids alone would match the first of
   * them; the name then decides.
   */
  private isTapped({ id, name }: Attachment): boolean {
    return id === this.params.id && (id !== undefined || name === this.params.name);
  }
}
