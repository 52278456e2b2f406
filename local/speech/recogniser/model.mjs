import { readFile } from 'node:fs/promises';
import tokenizer from 'llama-tokenizer-js';
import { InferenceSession, Tensor } from 'onnxruntime-web';

/** Samples a second, as the model was taught. */
export const RATE = 16_000;

const LAYERS = 6;
const HEADS = 8;
const HEAD_SIZE = 36;
const START = 1;
const END = 2;
const MOST_WORDS_A_SECOND = 6.5;
/** Texts that are less certain are dropped: other languages and noise stay below. */
const CERTAIN = 0.6;

const weights = new URL('model/tiny/quantized/', import.meta.resolve('@moonshine-ai/moonshine-js'));
const open = async (file) =>
  InferenceSession.create(await readFile(new URL(file, weights)), { logSeverityLevel: 3 });
const [encoder, decoder] = await Promise.all(
  ['encoder_model.onnx', 'decoder_model_merged.onnx'].map(open),
);

/** The decoder's memory of the words before; empty at first. */
function emptyMemory() {
  const parts = ['decoder.key', 'decoder.value', 'encoder.key', 'encoder.value'];
  const names = Array.from({ length: LAYERS }, (_, layer) =>
    parts.map((part) => `past_key_values.${layer}.${part}`),
  ).flat();
  const nothing = new Tensor('float32', new Float32Array(0), [0, HEADS, 1, HEAD_SIZE]);
  return Object.fromEntries(names.map((name) => [name, nothing]));
}

/** The text of English speech of up to twenty seconds; "" if there is none. */
export async function recognise(samples) {
  const input = new Tensor('float32', samples, [1, samples.length]);
  const { last_hidden_state: heard } = await encoder.run({ input_values: input });
  const memory = emptyMemory();
  const tokens = [];
  let logCertainty = 0;
  const most = (MOST_WORDS_A_SECOND * samples.length) / RATE;
  for (let step = 0; step < most; step += 1) {
    const output = await decoder.run({
      ...memory,
      input_ids: new Tensor('int64', [BigInt(tokens.at(-1) ?? START)], [1, 1]),
      encoder_hidden_states: heard,
      use_cache_branch: new Tensor('bool', [step > 0]),
    });
    const scores = output.logits.data;
    const token = scores.reduce((best, score, at) => (score > scores[best] ? at : best), 0);
    const rivals = scores.reduce((sum, score) => sum + Math.exp(score - scores[token]), 0);
    logCertainty -= Math.log(rivals);
    if (token === END) {
      const isCertain = Math.exp(logCertainty / (tokens.length + 1)) > CERTAIN;
      return isCertain ? tokenizer.decode([START, ...tokens], true, true).trim() : '';
    }
    tokens.push(token);
    for (const name of Object.keys(memory)) {
      const isNew = step === 0 || name.includes('decoder');
      if (isNew) memory[name] = output[name.replace('past_key_values', 'present')];
    }
  }
  // The model never ended the text: a loop, not speech.
  return '';
}
