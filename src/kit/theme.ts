import { createTheme, type MantineColorsTuple } from '@mantine/core'
import fields from './fields.module.css'

// For the parts that Mantine draws. Our own take their colours from theme.css.

const brand: MantineColorsTuple = [
  '#eaf5f0',
  '#d3e8df',
  '#a6d1c0',
  '#74b89e',
  '#469e80',
  '#238468',
  '#0d6b52',
  '#06523e',
  '#054634',
  '#043b2c',
]

export const theme = createTheme({
  primaryColor: 'brand',
  primaryShade: 7,
  colors: { brand },
  black: '#10201a',
  fontFamily: 'system-ui, -apple-system, "Segoe UI", Roboto, "Noto Sans", "Noto Sans Thai", sans-serif',
  defaultRadius: 10,
  cursorType: 'pointer',
  respectReducedMotion: true,
  components: {
    Input: { defaultProps: { size: 'lg' }, classNames: fields },
    InputWrapper: { classNames: fields },
  },
})
