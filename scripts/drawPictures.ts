/*
 * Runs on its own the drawing that dev.ts does before serving.
 */
import { drawPictures } from '../pictures/draw'

await drawPictures()
