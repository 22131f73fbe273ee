import { CHECK_INTEGRATION_DATA, RECEIVE_INTEGRATION_DATA } from '../calls/phone/actions'
import type { FormHandle } from '../kit/useFormHandle'
import { type IntegrationMessage, VL_INTEGRATION_LOGIN } from '../platform/phone/integration'
import { LOGIN } from '../session/security/actions'
import { isLoggedIn } from '../session/security/selectors'
import { is } from '../store/action'
import { next, read } from '../store/effects'
import type { RootState } from '../store/state'
import type { Routine } from '../store/watch'
import { isOnPage } from '../ui/selectors'

/** Another app on the phone may know who is driving. Its word and the open form come in either order. */
function* fillLoginForm() {
  let form: FormHandle | undefined
  let login: IntegrationMessage | undefined
  while (true) {
    const event = yield* next(CHECK_INTEGRATION_DATA, RECEIVE_INTEGRATION_DATA.SUCCEEDED, LOGIN.SUCCEEDED)
    if (is(event, CHECK_INTEGRATION_DATA)) form = event.payload
    // Who is in needs no password, nor has one filled in after the logout.
    if (yield* read(isLoggedIn)) login = undefined
    else if (is(event, RECEIVE_INTEGRATION_DATA.SUCCEEDED)) {
      const { data } = event.payload
      if (data?.action === VL_INTEGRATION_LOGIN) login = data
    }
    if (!form || !login || !(yield* read((state: RootState) => isOnPage(state, 'LoginPage')))) continue

    const { user, password } = login
    login = undefined
    if (typeof user === 'string') form.setValue('username', user)
    if (typeof password === 'string') form.setValue('password', password)
    if (user && password) form.submit()
  }
}

export const loginByOtherAppRoutine = [fillLoginForm] satisfies Routine
