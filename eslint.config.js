/*
 * Builds the ESLint configuration, most of whose own rules decide which folder may import from
 * which. `layers` orders the folders and `areas` lists the crossings allowed inside three of them;
 * `layerRules` turns both into import bans, which the export flattens in after the shared presets.
 * The last entry then bars browser globals and two syntax patterns in src/ outside src/platform/.
 */
import js from '@eslint/js'
import vue from 'eslint-plugin-vue'
import typescript from 'typescript-eslint'

/**
 * Top to bottom, and the order is the rule: `layerRules` bars each layer from those before it, so
 * utils may not import from pages, components or composables.
 */
const layers = ['pages', 'components', 'composables', 'utils', 'platform', 'types']

const outsideTheApp = {
  regex: '(^|/)(simulator|bridge|pictures|tests|scripts)/',
  message: 'The app imports nothing from the programs around it.',
}
const climbing = { regex: '^\\.\\./', message: 'Name other folders from the top: "@/…".' }
/**
 * Lets through `@/components/shared/…` and exactly `@/components/controlScreens`. Only the
 * components layer gets this pattern.
 */
const otherScreens = {
  regex: '^@/components/(?!shared/|controlScreens$)',
  message: 'Another screen is embedded whole, with defineAsyncComponent; what many use lives in shared/.',
}

/** Each area, and the few others that it builds on. There is no circle among them. */
const areas = {
  accounts: [],
  calls: [],
  cameras: [],
  climate: [],
  covers: [],
  deviceSettings: [],
  families: ['climate'],
  firmware: [],
  home: ['deviceSettings'],
  infrared: [],
  light: [],
  lock: [],
  music: [],
  onboarding: ['deviceSettings', 'firmware'],
  panels: ['deviceSettings', 'firmware'],
  rooms: [],
  scenes: ['infrared'],
  sensors: [],
  switches: [],
}

const areaRoots = { components: 'components/shared', composables: 'composables', utils: 'utils' }

function onlyAreas(allowed) {
  // An empty `allowed` bars every area, which is what files directly at a root get.
  const others = Object.keys(areas).filter((area) => !allowed.includes(area))
  // The dot branch catches `./lock/…` written at a root, the other branch `@/utils/lock/…`.
  return {
    regex: `^(\\.|@/(${Object.values(areaRoots).join('|')}))/(${others.join('|')})/`,
    message: "What several areas use lies at its layer's root.",
  }
}

/** Imports point one way: from pages down to the platform, and from an area to its layer's root. */
function layerRules(layer) {
  const above = layers.slice(0, layers.indexOf(layer))
  const patterns = [outsideTheApp, climbing]
  if (above.length > 0) {
    patterns.push({ regex: `^@/(${above.join('|')})(/|$)`, message: `Nothing in ${layer}/ points back up.` })
  }
  if (layer === 'components') patterns.push(otherScreens)

  // When several entries match a file, the last one's options replace the earlier ones, so each
  // must repeat the layer's `patterns`.
  const rule = (files, ...more) => ({
    files: [`src/${files}`],
    rules: { 'no-restricted-imports': ['error', { patterns: [...patterns, ...more] }] },
  })
  const root = areaRoots[layer]
  if (!root) return rule(`${layer}/**`)
  // Broad to narrow, since the last match wins: the area entries must follow the one for the whole
  // layer.
  return [
    rule(`${layer}/**`),
    rule(`${root}/*`, onlyAreas([])),
    ...Object.entries(areas).map(([area, below]) => rule(`${root}/${area}/**`, onlyAreas([area, ...below]))),
  ]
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

/**
 * Matches `equipment_id` but neither `category_id` nor a bare `id`.
 */
const anId = '/(?<!category)_id$/'
/**
 * Looks at both sides of `===` and `!==`, also through a TypeScript wrapper such as
 * `item.equipment_id!`. Comparisons with `undefined` or `null` on the right stay allowed.
 */
const strictIdComparison = {
  selector: `BinaryExpression[operator=/^[=!]==$/][right.name!='undefined'][right.raw!='null']:matches(${[
    'left',
    'right',
  ]
    .flatMap((side) => [
      `[${side}.name=${anId}]`,
      `[${side}.property.name=${anId}]`,
      `[${side}.expression.property.name=${anId}]`,
    ])
    .join(',')})`,
  message: 'An id may come as a number or as its text: compare with sameValue.',
}

/**
 * Tests the imported name, so renaming it with `as` is caught too.
 */
const silentAsyncComponent = {
  selector: "ImportDeclaration[source.value='vue'] > [imported.name='defineAsyncComponent']",
  message: 'Take it from components/shared/asyncComponent, which says so when a screen fails to load.',
}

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
  layers.flatMap(layerRules),
  {
    files: ['src/**'],
    ignores: ['src/platform/**'],
    rules: {
      'no-console': 'error',
      'no-restricted-globals': ['error', ...browserFacilities],
      'no-restricted-syntax': ['error', strictIdComparison, silentAsyncComponent],
      'vue/no-restricted-syntax': ['error', strictIdComparison],
    },
  },
)
