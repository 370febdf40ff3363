/** Runs on the browser's audio thread: gathers 20 ms, then hands them over; answers "end" with the rest. */
class Microphone extends AudioWorkletProcessor {
  constructor() {
    super();
    // A fiftieth of a second: 960 samples at 48,000 Hz.
    this.samples = new Float32Array(Math.round(sampleRate / 50));
    this.count = 0;
    this.running = true;
    // Any message counts as the end. The null after the rest tells the receiver that nothing
    // follows.
    this.port.onmessage = () => {
      this.port.postMessage(this.samples.slice(0, this.count));
      this.port.postMessage(null);
      this.running = false;
    };
  }

  process(inputs) {
    const channels = inputs[0];
    // An input without channels adds no samples, and the count stays as it is.
    const length = channels.length > 0 ? channels[0].length : 0;
    for (let index = 0; index < length && this.running; index += 1) {
      let sum = 0;
      for (const channel of channels) sum += channel[index];
      // Averages the channels into one.
      this.samples[this.count] = sum / channels.length;
      this.count += 1;
      if (this.count === this.samples.length) {
        this.port.postMessage(this.samples.slice());
        this.count = 0;
      }
    }
    // After the end, false lets the browser release the processor.
    return this.running;
  }
}

registerProcessor("microphone", Microphone);
