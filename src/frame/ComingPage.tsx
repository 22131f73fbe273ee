/*
 * Fills the page frame with a placeholder and takes the title from the name of the open page's
 * component, so `SurveyPage` would read "Survey". The button back is there only if the store knows
 * a page below.
 */
import IconTools from '@tabler/icons-react/icons/IconTools'
import { useIntl } from 'react-intl'
import { Button } from '../kit/Button'
import { Placeholder } from '../kit/Placeholder'
import { bind } from '../store/bind'
import { popNavigation } from '../ui/actions'
import { getPreviousNavigation } from '../ui/selectors'
import { usePageEntry } from './PageEntry'
import { PageWithToolbars } from './PageWithToolbars'

/** Stands for a page that isn't built yet. */
export const ComingPage = bind(
  { pageBelow: getPreviousNavigation },
  { popNavigation },
)(({ pageBelow, popNavigation }) => {
  const { formatMessage } = useIntl()
  // With no page entry around it the title is undefined, and the frame falls back to its own.
  return (
    <PageWithToolbars title={usePageEntry()?.component.replace('Page', '')}>
      <Placeholder
        icon={<IconTools />}
        text="This part of the app comes later."
        action={
          pageBelow && <Button label={formatMessage({ id: 'driver.previous' })} onTap={popNavigation} />
        }
      />
    </PageWithToolbars>
  )
})
