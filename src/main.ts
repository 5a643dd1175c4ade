/*
 * Installs the themes, then starts the page stack, or in test mode the test hook, and mounts
 * without awaiting that start.
 */
import { createApp } from 'vue'
import App from './App.vue'
import { pages } from './pages'
import { startPageStack } from './platform/pageStack'
import './styles/index.css'
import { installThemes } from './utils/themes'

installThemes()
const mount = () => createApp(App).mount('#app')
if (import.meta.env.MODE === 'test') {
  void import('./testHook').then((hook) => {
    void hook.startForTest()
    mount()
  })
} else {
  void startPageStack(pages)
  mount()
}
