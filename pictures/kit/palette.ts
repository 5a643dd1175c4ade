export const palette = {
  accent: '#DD9763',
  accentDeep: '#C27840',
  accentSoft: '#F8E6D6',
  /** Like `accentSoft` on a light background, without glaring on a dark one. */
  accentVeil: 'rgba(221, 151, 99, 0.22)',
  glow: '#FFD08A',
  white: '#FFFFFF',
  cream: '#FAF6F1',
  sand: '#E9E0D6',
  /** Reads on light and on dark backgrounds: the colour of whatever is off. */
  grey: '#8A847E',
  ink: '#45403C',
  night: '#26221F',
  blue: '#6FA8D6',
  green: '#74B08A',
  red: '#E0675A',
  yellow: '#F0BC55',
  violet: '#9C8AD0',
}

/** The sky's top, its foot and the hills of a backdrop. */
export const moods = {
  dawn: ['#E9A67C', '#FBE3C8', '#B9714F'],
  day: ['#7FB2DC', '#E2EFF5', '#4F86A8'],
  lamplight: ['#F2AE3D', '#FFF3C9', '#E3A03C'],
  meadow: ['#8FC1A9', '#EEF3D9', '#47805F'],
  dusk: ['#6B5B8E', '#F0B08A', '#453757'],
  night: ['#161C33', '#46507F', '#11152A'],
  ember: ['#2A2320', '#8A5C40', '#1F1917'],
  sea: ['#1F5662', '#8CC9C4', '#153C47'],
  rose: ['#CF8A93', '#F9DFD3', '#96586A'],
} as const

export type Mood = keyof typeof moods

/** What a picture needs to know of each pad theme. */
export const themes = [
  { name: 'light', accent: '#D38450', panel: '#FFFFFF', text: '#444444', mood: 'dawn' },
  { name: 'blue', accent: '#186EFF', panel: '#FFFFFF', text: '#444444', mood: 'day' },
  { name: 'green', accent: '#137C3F', panel: '#FFFFFF', text: '#444444', mood: 'meadow' },
  { name: 'bluegreen', accent: '#2CDBE4', panel: '#183944', text: '#FFFFFF', mood: 'sea' },
  { name: 'lightblue', accent: '#186EFF', panel: '#FFFFFF', text: '#444444', mood: 'day' },
  { name: 'black', accent: '#D6B581', panel: '#29292C', text: '#FFFFFF', mood: 'ember' },
  { name: 'deepblue', accent: '#4369FD', panel: '#2C2C6C', text: '#FFFFFF', mood: 'night' },
  { name: 'brown', accent: '#673F3B', panel: '#FFFFFF', text: '#444444', mood: 'rose' },
] as const

export type Theme = (typeof themes)[number]
