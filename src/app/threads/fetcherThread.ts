/*
 * Serves server calls in a worker; `fetch` is bound because it refuses a foreign `this`.
 */
import { serveJobs } from '../../calls/channel'
import { buildInfo } from '../../platform/buildInfo'
import { systemClock } from '../../platform/clock'
import { createServerJobs } from './serverJobs'

serveJobs(self, createServerJobs({ fetch: fetch.bind(self), clock: systemClock, build: buildInfo }))
