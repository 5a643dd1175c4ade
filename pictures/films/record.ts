/*
 * Turns a function of time into an MP4. Frames are rendered to PNG first, then played in real time
 * on a canvas in a browser, whose recorder captures them. The result is played once more to
 * measure it, and the file is written only if that length is right. One page serves both steps,
 * and the browser is closed whether or not they succeed.
 */
import { mkdirSync, writeFileSync } from 'node:fs'
import { dirname } from 'node:path'
import { chromium, type Page } from 'playwright-core'
import { findBrowser } from '../../scripts/browser.mjs'
import type { Picture } from '../kit'
import { renderPng } from '../render'

type Film = {
  width: number
  height: number
  seconds: number
  bitsPerSecond: number
  /** The whole picture at a moment, in seconds from the start. */
  frame: (time: number) => Picture
}

const FRAMES_PER_SECOND = 30

/** Plays the frames on a canvas and returns what the browser's recorder made of them. */
function capture(page: Page, { width, height, seconds, bitsPerSecond }: Film, frames: string[]) {
  // The callback runs in the browser and sees nothing of this module, so its input is passed as
  // the second argument.
  return page.evaluate(
    async ({ width, height, seconds, bitsPerSecond, frames }) => {
      // Decoded before the recording starts, so that decoding can't delay a frame.
      const images = await Promise.all(
        frames.map(async (png) =>
          createImageBitmap(await (await fetch(`data:image/png;base64,${png}`)).blob()),
        ),
      )
      const canvas = Object.assign(document.createElement('canvas'), { width, height })
      const context = canvas.getContext('2d')!
      // Baseline H.264 is what every web view plays.
      const recorder = new MediaRecorder(canvas.captureStream(), {
        mimeType: 'video/mp4;codecs=avc1.42E01F',
        videoBitsPerSecond: bitsPerSecond,
      })
      const chunks: Blob[] = []
      recorder.addEventListener('dataavailable', (event) => chunks.push(event.data))
      recorder.start()
      const start = performance.now()
      for (const [index, image] of images.entries()) {
        context.drawImage(image, 0, 0, width, height)
        // Counted from the start, not from the previous frame, so delays don't add up: the 30th of
        // 90 images in a film of 3 s ends at 1000 ms. A late frame gets a negative wait, which
        // counts as none.
        const next = start + ((index + 1) / images.length) * seconds * 1000
        await new Promise((resolve) => setTimeout(resolve, next - performance.now()))
      }
      recorder.stop()
      // The last data arrives before the stop event, and that event comes in a later task, so the
      // listener is still in time.
      await new Promise((resolve) => recorder.addEventListener('stop', resolve))
      return [...new Uint8Array(await new Blob(chunks).arrayBuffer())]
    },
    { width, height, seconds, bitsPerSecond, frames },
  )
}

/** Plays a film to its end and returns its length in seconds. */
function playThrough(page: Page, film: Buffer) {
  return page.evaluate(
    (src) =>
      new Promise<number>((resolve, reject) => {
        const video = Object.assign(document.createElement('video'), { src, muted: true })
        video.addEventListener('ended', () => resolve(video.duration))
        video.addEventListener('error', () => reject(new Error(video.error?.message)))
        setTimeout(() => reject(new Error('The film does not end.')), 60_000)
        document.body.append(video)
        video.play().catch(reject)
      }),
    `data:video/mp4;base64,${film.toString('base64')}`,
  )
}

/** Records a silent, fragmented MP4, and saves it once it has played to its end at the right length. */
export async function recordFilm(file: string, film: Film) {
  const frames: string[] = []
  // A film of 3 s gives 90 frames, the last at 2.97 s: the end itself is not drawn.
  for (let index = 0; index < film.seconds * FRAMES_PER_SECOND; index++) {
    frames.push((await renderPng(film.frame(index / FRAMES_PER_SECOND))).toString('base64'))
  }
  const browser = await chromium.launch({ executablePath: findBrowser() })
  try {
    const page = await browser.newPage()
    const bytes = Buffer.from(await capture(page, film, frames))
    const length = await playThrough(page, bytes)
    // Checked before saving: a slow machine stretches the recording, and an earlier file then
    // stays as it was.
    if (Math.abs(length - film.seconds) > 0.15) {
      throw new Error(`The film lasts ${length} s instead of ${film.seconds} s. Is the machine too busy?`)
    }
    mkdirSync(dirname(file), { recursive: true })
    writeFileSync(file, bytes)
    console.log(`${file}: ${length.toFixed(2)} s, ${Math.round(bytes.length / 1024)} KB`)
  } finally {
    await browser.close()
  }
}
