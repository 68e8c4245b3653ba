import { loadAndCompile, loadLiteRt, Tensor } from '@litertjs/core'
import loader from '@litertjs/core/wasm/litert_wasm_internal.js?url'
import program from '@litertjs/core/wasm/litert_wasm_internal.wasm?url'
import { keepFiles, keptFile } from './kept-files'
import fullRange from './models/full-range.tflite?url'
import landmarks from './models/landmarks.tflite?url'
import embedding from './models/mobilefacenet.tflite?url'
import shortRange from './models/short-range.tflite?url'

/** The files to fetch, with their megabytes: servers do not tell the length of a file that they compress. */
const files = {
  [program]: 9.4,
  [embedding]: 5.2,
  [landmarks]: 1.2,
  [fullRange]: 1.1,
  [loader]: 0.3,
  [shortRange]: 0.2,
}

export type Model = (input: Float32Array, ...shape: number[]) => Promise<Float32Array[]>
export type Models = Awaited<ReturnType<typeof startModels>>

export const fetchModels = (onProgress: (share: number) => void) => keepFiles(files, onProgress)

export async function startModels(onProgress: (share: number) => void) {
  await fetchModels(onProgress)
  // The engine writes even its normal start messages as errors.
  const printErr = (line: string) => /^(INFO|WARNING)/.test(line) || console.error(line)
  // From its own address the program would be downloaded again while no service worker is active.
  const address = URL.createObjectURL(await keptFile(program))
  Object.assign(globalThis, { Module: { locateFile: () => address, printErr } })
  await loadLiteRt(new URL(loader, location.href).href).finally(() => URL.revokeObjectURL(address))
  return {
    fullRange: await start(fullRange),
    shortRange: await start(shortRange),
    landmarks: await start(landmarks),
    embedding: await start(embedding),
  }
}

async function start(file: string): Promise<Model> {
  const bytes = new Uint8Array(await (await keptFile(file)).arrayBuffer())
  const model = await loadAndCompile(bytes, { accelerator: 'wasm' })
  return async (input, ...shape) => {
    const tensor = new Tensor(input, shape)
    const outputs = await model.run([tensor])
    const values = outputs.map(output => output.toTypedArray().slice() as Float32Array)
    // Tensors live in the memory of the WebAssembly program, which is not freed by itself.
    for (const used of [tensor, ...outputs]) used.delete()
    return values
  }
}
