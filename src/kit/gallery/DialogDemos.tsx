import { type ReactNode, useEffect, useState } from 'react'
import { Button } from '../Button'
import { CountdownDialog } from '../CountdownDialog'
import { Dialog } from '../Dialog'
import { NumberField } from '../NumberField'
import { PickerDialog } from '../PickerDialog'
import { Progress } from '../Progress'
import { Demo, doNothing } from './Demo'
import styles from './Gallery.module.css'

interface DialogDemoProps {
  readonly name: string
  readonly render: (close: () => void) => ReactNode
}

function DialogDemo({ name, render }: DialogDemoProps) {
  const [isOpen, setIsOpen] = useState(false)
  return (
    <>
      <Button label={name} onTap={() => setIsOpen(true)} />
      {isOpen && render(() => setIsOpen(false))}
    </>
  )
}

function Countdown({ close }: { readonly close: () => void }) {
  const [seconds, setSeconds] = useState(15)
  useEffect(() => {
    const timer = setInterval(() => setSeconds(left => Math.max(0, left - 1)), 1000)
    return () => clearInterval(timer)
  }, [])
  return (
    <CountdownDialog
      title="Arbeitszeiten"
      text="Die Aktion wird für Sie und Ihre Beifahrer ausgeführt in ..."
      seconds={seconds}
      positive={{ label: 'Jetzt', onTap: close }}
      negative={{ label: 'Abbrechen', onTap: close }}
      onCancel={close}
    />
  )
}

export const DialogDemos = () => (
  <Demo name="Dialog">
    <div className={styles.stack}>
      <DialogDemo
        name="Question"
        render={close => (
          <Dialog
            title="Daten löschen"
            text="Es gibt ausstehende Anfragen. Alle Arbeitszeit- und Routenanfragen werden verworfen. Möchten Sie fortfahren?"
            positive={{ label: 'Ja', variant: 'danger', onTap: close }}
            negative={{ label: 'Nein', onTap: close }}
            onCancel={close}
          />
        )}
      />
      <DialogDemo
        name="Dialog with a field"
        render={close => (
          <Dialog
            title="Verpackungsleihe bearbeiten"
            positive={{ label: 'Bestätigen', onTap: close }}
            negative={{ label: 'Abbrechen', onTap: close }}
          >
            <NumberField label="Menge" value={3} onChange={doNothing} />
          </Dialog>
        )}
      />
      <DialogDemo
        name="Choice"
        render={close => (
          <PickerDialog
            title="Gruppieren nach"
            options={['Route', 'Stopp', 'Auftrag', 'Artikel'].map(label => ({ value: label, label }))}
            value="Auftrag"
            onPick={close}
            negative={{ label: 'Abbrechen', onTap: close }}
            onCancel={close}
          />
        )}
      />
      <DialogDemo name="Countdown" render={close => <Countdown close={close} />} />
      <DialogDemo
        name="Waiting"
        render={close => (
          <Dialog title="Daten werden gesendet" onCancel={close}>
            <Progress percent={65} label="Bitte warten, 7 Anfragen sind noch zu senden" />
          </Dialog>
        )}
      />
    </div>
  </Demo>
)
