/*
 * Runs the action jobs inside a worker, as orders arrive.
 */
import { serveJobs } from '../../calls/channel'
import { actionJobs } from '../../route/jobs/jobs'

serveJobs(self, actionJobs)
