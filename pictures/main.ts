/*
 * Draws the pictures, then a contact sheet if the command line names a recipe, and ends with code
 * 1 on clashes.
 */
import { drawPictures } from './draw'
import { drawContactSheet } from './sheet'

const [recipeName, pathPart] = process.argv.slice(2)
const { written, clashes } = await drawPictures()

console.log(`Pictures are up to date (${written.length} written).`)
if (recipeName) console.log(await drawContactSheet(recipeName, pathPart))
for (const clash of clashes) console.error(clash)
if (clashes.length > 0) process.exitCode = 1
