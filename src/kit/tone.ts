/** What a colour tells: set it as `data-tone` and use `--tone` and `--tone-soft`. */
export type Tone = 'neutral' | 'active' | 'positive' | 'warning' | 'error'
