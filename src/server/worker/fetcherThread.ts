import { buildInfo } from '../../app/buildInfo'
import { systemClock } from '../../platform/clock'
import { serveJobs } from './channel'
import { createServerJobs } from './serverJobs'

serveJobs(self, createServerJobs({ fetch: fetch.bind(self), clock: systemClock, build: buildInfo }))
