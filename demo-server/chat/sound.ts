const RATE = 8000;

/** A humming voice of so many seconds, as a WAV file. */
export function drawSound(seconds: number): Buffer {
  const samples = Buffer.from(
    Array.from({ length: seconds * RATE }, (_, at) => {
      const time = at / RATE;
      const tone = 150 + 40 * Math.sin(time * 3) + 25 * Math.sin(time * 11);
      return 128 + 60 * Math.sin(2 * Math.PI * tone * time) * Math.abs(Math.sin(time * 7));
    }),
  );
  const header = Buffer.alloc(44);
  header.write('RIFF', 0);
  header.writeUInt32LE(36 + samples.length, 4);
  header.write('WAVEfmt ', 8);
  header.writeUInt32LE(16, 16);
  header.writeUInt16LE(1, 20);
  header.writeUInt16LE(1, 22);
  header.writeUInt32LE(RATE, 24);
  header.writeUInt32LE(RATE, 28);
  header.writeUInt16LE(1, 32);
  header.writeUInt16LE(8, 34);
  header.write('data', 36);
  header.writeUInt32LE(samples.length, 40);
  return Buffer.concat([header, samples]);
}
