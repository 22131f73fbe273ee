/**
 * Drives the control page of the simulator in the browser. It asks the server for its state at a
 * fixed interval and redraws only the lists whose content has changed. Every button, switch and
 * form ends in one function that posts a named power with its arguments and then looks again, so
 * the effect shows at once. Requests are treated apart: the page remembers up to which number all
 * are answered and asks only for those after it.
 */
const LOOK_AGAIN = 1500

const byId = id => document.getElementById(id)

/** An element with properties and children; texts are never taken for HTML. */
function element(tag, properties = {}, ...children) {
  // Sets DOM properties, not attributes, which is why callers write className and can pass a
  // function as onclick.
  const made = Object.assign(document.createElement(tag), properties)
  made.append(...children)
  return made
}

async function use(power, ...args) {
  // Arguments travel as a JSON array, so their order must match what the power expects.
  const answer = await fetch(`/simulator/control/${power}`, { method: 'POST', body: JSON.stringify(args) })
  const { error } = await answer.json()
  if (error) alert(error)
  await look()
}

/**
 * The explicit type keeps the button from submitting a form it might stand in.
 */
const button = (text, onclick) => element('button', { type: 'button', onclick }, text)
const quiet = text => element('span', { className: 'quiet' }, text)

/** Leaves a list alone that still shows the same, so that nothing jumps under the finger. */
const shown = new Map()
function show(id, value, makeRows) {
  const text = JSON.stringify(value)
  // Besides avoiding flicker, this keeps the stop chosen in a route's select, which is lost
  // whenever the rows are rebuilt.
  if (shown.get(id) === text) return
  shown.set(id, text)
  byId(id).replaceChildren(...makeRows(value))
}

const option = (value, text = value) => element('option', { value }, text)

const user = ({ login, role, isExpired, approvalCode }) =>
  element(
    'li',
    {},
    element('code', {}, login),
    quiet(
      `${role}${isExpired ? ', password expired' : ''}${approvalCode ? `, approval code ${approvalCode}` : ''}`,
    ),
  )

/**
 * Keyed by the kind of fault; a delay of 2500 milliseconds reads 'takes 2.5 s'. A new kind needs
 * an entry here, or drawing the list of faults fails.
 */
const EFFECTS = {
  refuse: ({ failure }) => `answers ${failure.status}`,
  delay: ({ milliseconds }) => `takes ${milliseconds / 1000} s`,
  loseAnswer: () => 'loses its answer',
}

const fault = item =>
  element(
    'li',
    {},
    `${item.call ?? 'Every call'}${item.stop ? ` for ${item.stop}` : ''} ${EFFECTS[item.kind](item)}`,
    quiet(item.times === null ? 'always' : `${item.times} ×`),
  )

const approval = ({ id, action, status }) =>
  element(
    'li',
    {},
    `${action} ${id}`,
    quiet(status),
    element(
      'span',
      { className: 'buttons' },
      ...[
        ['Approve', 'APPROVED'],
        ['Refuse', 'DENIED'],
        ['Look into it', 'PAUSED'],
      ].map(([text, decision]) => button(text, () => use('decideApprovals', decision, id))),
    ),
  )

function route({ id, key, status, driver, stops }) {
  const open = stops.filter(stop => stop.isOpen)
  // The option shows name and key, but its value is the id that the powers take.
  const choice = element('select', {}, ...open.map(stop => option(stop.id, `${stop.name} (${stop.key})`)))
  return element(
    'li',
    {},
    element('b', {}, key),
    quiet(`${driver}, ${status}, ${open.length} of ${stops.length} stops open`),
    choice,
    element(
      'span',
      { className: 'buttons' },
      button('Take this stop away', () => use('removeStop', Number(choice.value))),
      button('Make it the next', () => use('moveStop', Number(choice.value))),
      button('Add a stop', () => use('addStop', id)),
      button('Complete', () => use('completeRoute', id)),
    ),
  )
}

function toggle(text, checked, onchange) {
  // Reads the box when it changes, so the handler gets the new state, not the one it was drawn
  // with.
  const input = element('input', { type: 'checkbox', checked, onchange: () => onchange(input.checked) })
  return element('label', { className: 'switch' }, input, element('span', {}, text))
}

/**
 * Each source calls its own power: a switch names it, surveys are released by their triggers, and
 * a setting is sent as an object with the one changed name.
 */
const toggles = ({ switches, surveys, settings }) => [
  ...switches.map(([text, power, isOn]) => toggle(text, isOn, on => use(power, on))),
  ...surveys.map(({ title, triggers, isReleased }) =>
    toggle(`Survey: ${title} (${triggers.join(', ')})`, isReleased, on =>
      use('releaseSurveys', on, triggers),
    ),
  ),
  ...settings.map(([name, value]) => toggle(name, value, on => use('configure', { [name]: on }))),
]

/**
 * A replacer for JSON.stringify that keeps long contents such as files readable. A text of 5000
 * characters shrinks to its first 60 and an ellipsis; one of exactly 2000 stays whole.
 */
const shorten = (_, value) =>
  typeof value === 'string' && value.length > 2000 ? `${value.slice(0, 60)}…` : value

/**
 * Only 200 to 204 with an answer that arrived counts as good. A request still waiting has no
 * status, fails both comparisons and shows an ellipsis in the bad style.
 */
const outcome = ({ status, isAnswerLost }) =>
  element(
    'b',
    { className: status >= 200 && status < 205 && !isAnswerLost ? 'good' : 'bad' },
    isAnswerLost ? 'lost' : String(status ?? '…'),
  )

function request(item) {
  const { number, time, call, method, path, body, reason, customers } = item
  // The picture uses the full content from the body; only the text below it is shortened.
  const image = body?.file?.type?.startsWith('image/')
    ? [element('img', { src: body.file.content, alt: '' })]
    : []
  // The id lets showRequests find this element again when the request comes back with an answer.
  return element(
    'details',
    { id: `request-${number}`, className: item.isWrite ? 'write' : 'read' },
    element(
      'summary',
      {},
      outcome(item),
      ` ${call ?? `${method} ${path}`} `,
      customers.join(', '),
      ' ',
      quiet(new Date(time).toLocaleTimeString()),
    ),
    element('p', { className: 'quiet' }, `${method} ${path}`),
    ...(reason ? [element('p', { className: 'bad' }, reason)] : []),
    ...image,
    element('pre', {}, JSON.stringify(body, shorten, 2) ?? ''),
  )
}

const report = ({ time, name, text }) =>
  element(
    'details',
    {},
    element('summary', {}, `${name} `, quiet(new Date(time).toLocaleTimeString())),
    element('pre', {}, text),
  )

/** The last request up to which all are answered. */
let settled = 0

function showRequests(requests) {
  for (const item of requests) {
    const made = request(item)
    const known = byId(made.id)
    if (known) {
      // Carries over whether the user had unfolded the entry, as the replacement starts out
      // closed.
      made.open = known.open
      known.replaceWith(made)
    } else byId('requests').prepend(made)
  }
  // If 5 and 7 are answered but 6 is waiting, settled becomes 5, and the next look fetches 6 and 7
  // again. They replace their old entries instead of appearing twice. Without any new requests the
  // mark stays.
  const waiting = requests.find(({ status }) => status === undefined)
  settled = waiting ? waiting.number - 1 : (requests.at(-1)?.number ?? settled)
}

async function look() {
  // A failed connection becomes undefined instead of an exception, so the page can say that the
  // server is gone and try again at the next tick.
  const answer = await fetch(`/simulator/state?after=${settled}`).catch(() => undefined)
  byId('running-text').textContent = answer ? 'Running' : 'Gone'
  if (!answer) return
  const state = await answer.json()
  // Fewer requests than were already settled means that the server has started its count afresh.
  // The list is cleared and read from the beginning; with settled at 0 the condition cannot hold a
  // second time.
  if (state.count < settled) {
    settled = 0
    byId('requests').replaceChildren()
    return look()
  }
  byId('running').checked = state.isRunning
  byId('running-text').textContent = state.isRunning ? 'Running' : 'Stopped'
  byId('password').textContent = state.password
  byId('equipment').textContent = state.equipment.join(', ')
  show('users', state.users, users => users.map(user))
  show('calls', state.calls, calls => calls.toSorted().map(call => option(call)))
  show('faults', state.faults, faults => faults.map(fault))
  show('approvals', state.approvals, approvals => approvals.map(approval))
  show('routes', state.routes, routes => routes.map(route))
  const { switches, surveys, settings } = state
  show('configuration', { switches, surveys, settings }, toggles)
  show('reports', state.reports, reports => reports.toReversed().map(report))
  byId('reports-title').hidden = state.reports.length === 0
  // Filled only once, so that later looks do not reset the failure chosen in the form.
  if (!failures) {
    failures = state.failures
    const names = Object.entries(failures).map(([name, { status }]) => option(name, `${status} ${name}`))
    byId('trouble').elements.failure.replaceChildren(...names)
  }
  showRequests(state.requests)
}

/**
 * Undefined until the first state arrives. After that it holds the definitions by name, from which
 * the trouble form sends the chosen one whole.
 */
let failures

function showFieldsOf({ elements }) {
  for (const field of document.querySelectorAll('[data-kind]'))
    field.hidden = field.dataset.kind !== elements.kind.value
}

byId('trouble').onchange = event => showFieldsOf(event.currentTarget)
byId('trouble').onsubmit = event => {
  event.preventDefault()
  const { call, stop, kind, failure, seconds, times } = Object.fromEntries(new FormData(event.currentTarget))
  // Builds the arguments for each kind and takes the chosen one. A delay of 3 seconds for the call
  // login, twice, becomes use('delay', 'login', 3000, 2).
  const details = { refuse: [failures[failure]], delay: [seconds * 1000], loseAnswer: [] }[kind]
  const name = call || 'any'
  // Naming a stop turns the call into an object that holds both.
  use(kind, stop ? { call: name, stop } : name, ...details, Number(times))
}
byId('push').onsubmit = event => {
  event.preventDefault()
  const [type, action] = event.currentTarget.elements.message.value.split(' ')
  // Takes the routes from the text that show last stored, so it relies on a look having drawn
  // them. The message goes to the first route, or to that route's first stop.
  const [first] = JSON.parse(shown.get('routes'))
  use('notify', type, action, type === 'STOP' ? first.stops[0].id : first.id)
}
// One listener serves every element with a data-power attribute; such powers are used without
// arguments.
document.addEventListener('click', ({ target }) => {
  if (target.dataset?.power) use(target.dataset.power)
})
byId('running').onchange = ({ target }) => use(target.checked ? 'start' : 'stop')
byId('all').onchange = ({ target }) => byId('requests').classList.toggle('all', target.checked)
byId('reset').onclick = () => {
  if (confirm('Forget everything that happened today?')) use('reset')
}
byId('address').textContent = `${location.origin}/server`

// Brings the fields in line with the kind selected at load, before any change event.
showFieldsOf(byId('trouble'))
// The interval first fires after its full delay, so the page is filled by a call of its own.
look()
setInterval(look, LOOK_AGAIN)
