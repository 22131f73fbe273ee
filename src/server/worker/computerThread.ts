import { serveJobs } from './channel'
import { actionJobs } from './jobs'

serveJobs(self, actionJobs)
