const phoneRefuses = /[!#$&'()*,\-./:;<=>?@[\]^_`{|}~—‘“”…、。【】！（），：；？￥\u{10000}-\u{10FFFF}]/gu
const padRefuses = /[^\u4E00-\u9FA5A-Za-z0-9\s|,.?!&$=()*+/{}[\]，。？！…—]/g

/** A typed name without punctuation and emoji, as the phone takes it, and the remotes of both sizes. */
export const filterPhoneName = (typed: string) => typed.replace(phoneRefuses, '')

/** The pad names what it allows instead: Chinese, letters, digits and some punctuation. */
export const filterPadName = (typed: string) => typed.replace(padRefuses, '')

/** A name of blanks is as empty as none. */
export const isBlank = (name: string) => name.trim() === ''
