/*
 * Draws one picture, a plus on an accent disc, into a folder that the calls recipe fills too.
 */
import { mdiPlus } from '@mdi/js'
import { badge, folder } from '../kit'

export default [folder('otherImgs', { 'group-add-img': badge(mdiPlus) })]
