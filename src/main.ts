import { createApp } from 'vue'
import App from './App.vue'
import { pages } from './pages'
import { startPageStack } from './platform/pageStack'
import './styles/index.css'
import { installThemes } from './utils/themes'

installThemes()
startPageStack(pages)
createApp(App).mount('#app')
