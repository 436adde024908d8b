import { Component, effect, ElementRef, inject, input, OnDestroy, output, viewChild } from '@angular/core';
import { ActionSheetController } from '@ionic/angular/action-sheet-controller';
import { SCREEN_PARTS } from '../../components/screen-parts';
import { Camera } from '../../platform/camera/camera';
import { DeviceInfo } from '../../platform/device-info';
import { Microphone } from '../../platform/microphone';
import type { ChatCard, ChatMessage, ChatThread } from '../../providers/chat/chat';
import { DialogProvider } from '../../providers/dialog-provider';
import { Navigation } from '../../providers/navigation/navigation';
import { ChatOutbox } from './chat-outbox';

const EMOJI = [
  ...['\u{1F60A}', '\u{1F641}', '\u{1F44C}', '\u{1F6A7}', '\u{1F6A8}', '\u{1F6E2}\uFE0F'],
  ...['\u{1F642}', '\u{1F628}', '\u{1F44D}', '\u{1F6A6}', '\u26D4', '\u{1F529}'],
  ...['\u2705', '\u274C', '\u{1F91D}', '\u{1F512}', '\u26A0\uFE0F', '\u26A1'],
];

/** Writes, photographs and records messages. */
@Component({
  selector: 'chat-composer',
  imports: [SCREEN_PARTS],
  templateUrl: './composer.html',
  styleUrl: './composer.css',
})
export class Composer implements OnDestroy {
  private readonly actionSheets = inject(ActionSheetController);
  private readonly camera = inject(Camera);
  private readonly dialogCtrl = inject(DialogProvider);
  private readonly microphone = inject(Microphone);
  private readonly navigation = inject(Navigation);
  private readonly outbox = inject(ChatOutbox);
  private readonly isIos = inject(DeviceInfo).isIos;
  private readonly area = viewChild<ElementRef<HTMLTextAreaElement>>('area');

  readonly thread = input.required<ChatThread>();
  /** A message has been handed over. */
  readonly sent = output();

  readonly emoji = EMOJI;
  draftMessage = '';
  /** The button to talk takes the place of the text. */
  displayVoiceRecording = false;
  isRecording = false;
  /** When the microphone began to listen, which is later than the tap. */
  recordStart = 0;
  panel?: 'more' | 'emoji';
  private lastSent = 0;
  private recorder?: Promise<void>;

  constructor() {
    effect(() => void this.readDraft(this.thread()));
  }

  /** The recording ends with the screen, wherever it goes. */
  ngOnDestroy(): void {
    void this.cancelRecord();
  }

  change(text: string): void {
    this.draftMessage = text;
    this.outbox.keepDraft(this.thread(), text);
  }

  add(emoji: string): void {
    this.change(this.draftMessage + emoji);
  }

  sendTextMessage(event: Event): void {
    event.preventDefault();
    if (!this.draftMessage) return;
    this.send({ type: 'text', text: this.draftMessage });
    this.change('');
    this.lastSent = Date.now();
  }

  displayVoiceRecord(on: boolean): void {
    this.displayVoiceRecording = on;
    this.panel = undefined;
  }

  toggle(panel: 'more' | 'emoji'): void {
    // The second tap of a hasty finger meets another button in the same place.
    if (Date.now() - this.lastSent < 400) return;
    this.panel = this.panel === panel ? undefined : panel;
    // The keyboard makes room for the panel.
    if (this.panel) this.area()?.nativeElement.blur();
  }

  async onSelectWO(): Promise<void> {
    const wo = await this.navigation.openModal('ModalSearchWoPage');
    if (wo) this.send({ type: 'custom', customObject: cardOf('wo', wo.id, wo.name) });
  }

  /** The card takes the text along. */
  async onSelectAsset(kind: 'asset' | 'sp'): Promise<void> {
    const record = await (kind === 'asset'
      ? this.navigation.openModal('ModalSearchAssetPage')
      : this.navigation.openModal('ModalSearchSparePartPage'));
    if (!record) return;
    this.send({ type: 'custom', text: this.draftMessage, customObject: cardOf(kind, record.code, record.name) });
    this.change('');
  }

  async takePicture(): Promise<void> {
    const sheet = await this.actionSheets.create({
      buttons: [
        { text: this.dialogCtrl.text('CAMERA'), icon: 'camera', handler: () => void this.obtainPicture(1) },
        { text: this.dialogCtrl.text('LIBRARY'), icon: 'image', handler: () => void this.obtainPicture(0) },
        { text: this.dialogCtrl.text('CANCEL'), role: 'cancel' },
      ],
    });
    await sheet.present();
  }

  /** From the camera (1) or the device's pictures (0). */
  async obtainPicture(source: number): Promise<void> {
    try {
      const picture = await this.camera.takePicture({ source, quality: 75, size: 1000 });
      if (!picture) return;
      const file = new File([picture], `${Date.now()}.jpg`, { type: picture.type });
      this.send({ type: 'image', base64: await dataUrl(file) }, file);
    } catch (error) {
      this.dialogCtrl.handle_error(error);
    }
  }

  /** The finger is on the button. */
  async recordVoice(event: PointerEvent): Promise<void> {
    if (this.isRecording || event.button !== 0) return;
    // Wherever the finger is lifted, the button hears it.
    (event.target as Element).setPointerCapture(event.pointerId);
    this.isRecording = true;
    const recorder = this.microphone.start();
    this.recorder = recorder;
    try {
      await recorder;
      if (this.recorder === recorder) this.recordStart = Date.now();
    } catch (error) {
      console.debug('No recording', error);
      if (this.recorder !== recorder) return;
      this.recorder = undefined;
      this.isRecording = false;
      void this.dialogCtrl.stdAlert('ALERT', 'MICROPHONE_NOT_AVAILABLE', 'CLOSE');
    }
  }

  async didRecordVoice(): Promise<void> {
    const { recordStart } = this;
    if (!recordStart) return this.cancelRecord();
    this.recordStart = 0;
    this.recorder = undefined;
    this.isRecording = false;
    const duration = Math.round((Date.now() - recordStart) / 1000);
    const sound = await this.microphone.stop();
    if (!sound) return;
    const file = new File([sound], `${recordStart}.${this.isIos ? 'm4a' : '3gp'}`, { type: sound.type });
    this.send({ type: 'voice', duration }, file);
  }

  /** Ends a recording that nobody wants, also one that has not begun yet. */
  async cancelRecord(): Promise<void> {
    const { recorder } = this;
    this.recorder = undefined;
    this.recordStart = 0;
    this.isRecording = false;
    if (!recorder) return;
    await recorder.catch(() => undefined);
    // The user may have begun another one.
    if (!this.recorder) await this.microphone.stop();
  }

  private send(message: Pick<ChatMessage, 'type'> & Partial<ChatMessage>, file?: File): void {
    this.outbox.send(this.thread(), message, file);
    this.sent.emit();
  }

  private async readDraft(thread: ChatThread): Promise<void> {
    const text = await this.outbox.draft(thread);
    this.draftMessage ||= text;
  }
}

const cardOf = (type: ChatCard['type'], id: ChatCard['id'], name: string): ChatCard => ({
  type,
  id,
  content: `${id} ${name}`,
});

function dataUrl(file: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(String(reader.result));
    reader.onerror = () => reject(reader.error ?? new Error('The picture could not be read'));
    reader.readAsDataURL(file);
  });
}
