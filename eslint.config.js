import js from '@eslint/js'
import vue from 'eslint-plugin-vue'
import typescript from 'typescript-eslint'

const layers = ['pages', 'components', 'composables', 'utils', 'platform', 'types']

const outsideTheApp = {
  regex: '(^|/)(simulator|bridge|pictures|tests|scripts)/',
  message: 'The app imports nothing from the programs around it.',
}
const climbing = { regex: '^\\.\\./', message: 'Name other folders from the top: "@/…".' }
const otherScreens = {
  regex: '^@/components/(?!shared/|controlScreens$)',
  message: "Another screen's folder is reached through controlScreens.ts; what many use lives in shared/.",
}

/** Imports point one way, from pages down to the platform. */
function layerRule(layer) {
  const above = layers.slice(0, layers.indexOf(layer))
  const patterns = [outsideTheApp, climbing]
  if (above.length > 0) {
    patterns.push({ regex: `^@/(${above.join('|')})(/|$)`, message: `Nothing in ${layer}/ points back up.` })
  }
  if (layer === 'components') patterns.push(otherScreens)
  return { files: [`src/${layer}/**`], rules: { 'no-restricted-imports': ['error', { patterns }] } }
}

const browserFacilities = [
  'localStorage',
  'sessionStorage',
  'indexedDB',
  'fetch',
  'XMLHttpRequest',
  'WebSocket',
  'RTCPeerConnection',
  'navigator',
  'history',
  'location',
  'crypto',
  'alert',
  'confirm',
  'prompt',
].map((name) => ({ name, message: 'Ask src/platform/ for this.' }))

export default typescript.config(
  { ignores: ['dist', '.cache', 'public/static', 'screenshots'] },
  js.configs.recommended,
  typescript.configs.recommended,
  vue.configs['flat/essential'],
  {
    languageOptions: { parserOptions: { parser: typescript.parser } },
    rules: {
      // The type check knows better which names exist.
      'no-undef': 'off',
      eqeqeq: ['error', 'always', { null: 'ignore' }],
      'vue/multi-word-component-names': 'off',
      'vue/no-undef-components': 'error',
      'vue/no-v-html': 'error',
    },
  },
  layers.map(layerRule),
  {
    files: ['src/**'],
    ignores: ['src/platform/**'],
    rules: { 'no-console': 'error', 'no-restricted-globals': ['error', ...browserFacilities] },
  },
)
