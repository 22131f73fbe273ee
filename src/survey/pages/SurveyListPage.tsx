/*
 * Lists the surveys in the store by title and description; as long as there are none, the page has
 * no rows.
 */
import { PageWithToolbars } from '../../frame/PageWithToolbars'
import { ListRow } from '../../kit/ListRow'
import { bind } from '../../store/bind'
import { getAllSurveys } from '../selectors'

export const SurveyListPage = bind({ surveys: getAllSurveys })(({ surveys }) => (
  <PageWithToolbars title="Surveys">
    {Object.values(surveys ?? {}).map(({ id, title = '', description }) => (
      <ListRow key={id} title={title} subtitle={description} />
    ))}
  </PageWithToolbars>
))
