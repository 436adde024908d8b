/** Sound, or picture and sound, on its way into a file. It holds the microphone and the camera until it has ended. */
export class Recording {
  private readonly recorder: MediaRecorder;
  private readonly file: Promise<Blob>;

  /** `types`: the MIME types to choose from, the best first. */
  constructor(stream: MediaStream, types: string[], options: MediaRecorderOptions = {}) {
    const mimeType = types.find((type) => MediaRecorder.isTypeSupported(type));
    this.recorder = new MediaRecorder(stream, { ...options, mimeType });
    this.file = new Promise((resolve) => {
      const pieces: Blob[] = [];
      this.recorder.ondataavailable = ({ data }) => pieces.push(data);
      this.recorder.onstop = () => {
        release(stream);
        resolve(new Blob(pieces, { type: this.recorder.mimeType }));
      };
    });
    this.recorder.start();
  }

  /** A phone call may have ended it before: what was recorded until then is there all the same. */
  stop(): Promise<Blob> {
    if (this.recorder.state !== 'inactive') this.recorder.stop();
    return this.file;
  }
}

export function release(stream: MediaStream): void {
  for (const track of stream.getTracks()) track.stop();
}
