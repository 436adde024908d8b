import { Injectable } from '@angular/core';

/** A short tone, as loud as the device plays its media. */
@Injectable({ providedIn: 'root' })
export class Beeper {
  beep(): void {
    const sound = new AudioContext();
    const tone = sound.createOscillator();
    tone.frequency.value = 880;
    tone.connect(sound.destination);
    tone.onended = () => void sound.close();
    tone.start();
    tone.stop(sound.currentTime + 0.3);
  }
}
