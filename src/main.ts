import { createApp } from 'vue'
import App from './App.vue'
import { pages } from './pages'
import { startPageStack } from './platform/pageStack'
import './styles/index.css'
import { installThemes } from './utils/themes'

installThemes()
if (import.meta.env.MODE === 'test') void import('./testHook').then((hook) => hook.startForTest())
else void startPageStack(pages)
createApp(App).mount('#app')
