import type { Locator } from 'playwright-core'

/** How many pictures a player has shown so far. */
export const picturesIn = (video: Locator) =>
  video.evaluate((video: HTMLVideoElement) => video.getVideoPlaybackQuality().totalVideoFrames)
