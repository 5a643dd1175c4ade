// Every widget on one page, so that their tests depend on no screen.
import { createApp } from 'vue'
import { startPageStack } from '@/platform/pageStack'
import PageStack from '@/platform/PageStack.vue'
import '@/styles/index.css'
import { installThemes } from '@/utils/themes'
import { gallery } from './galleryState'

window.gallery = gallery
installThemes()
void startPageStack([{ path: 'gallery', window: {}, load: () => import('./WidgetGallery.vue') }])
createApp(PageStack).mount('#app')
