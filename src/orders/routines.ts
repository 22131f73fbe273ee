import { chooseProductsRoutine } from './chooseProducts'
import { newOrderRoutine } from './newOrderReport'
import { pageLifeRoutine } from './pageLife'

/** What is sold, or picked up, beside what was planned. */
export const orderRoutines = { newOrderRoutine, chooseProductsRoutine, pageLifeRoutine }
