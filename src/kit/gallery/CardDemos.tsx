import IconMapPin from '@tabler/icons-react/icons/IconMapPin'
import IconPackage from '@tabler/icons-react/icons/IconPackage'
import IconRoad from '@tabler/icons-react/icons/IconRoad'
import { useState } from 'react'
import { Card, Cards } from '../Card'
import { Carousel } from '../Carousel'
import { DataRow } from '../DataRow'
import { Figure, Figures } from '../Figure'
import { PhotoStrip } from '../PhotoStrip'
import { Progress } from '../Progress'
import { StarRating } from '../StarRating'
import { StopCard } from '../StopCard'
import { Demo, doNothing } from './Demo'

const PHOTOS = ['#06523e', '#0a4da0', '#943c00', '#42524b'].map(
  color =>
    `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" width="4" height="3"><rect width="4" height="3" fill="${color}"/></svg>`)}`,
)

function CarouselDemo({ count }: { readonly count: number }) {
  const [index, setIndex] = useState(1)
  return (
    <Carousel
      count={count}
      index={index}
      onSwiped={setIndex}
      renderSlide={slide => (
        <StopCard number={slide + 1} time="08:40" name={`Stopp ${slide + 1}`} address="Hauptstraße 5" />
      )}
    />
  )
}

function RatingDemo() {
  const [rating, setRating] = useState(3)
  return <StarRating label="Wie waren wir?" count={4} rating={rating} onRate={setRating} />
}

export const CardDemos = () => (
  <>
    <Demo name="Card">
      <Cards>
        <Card title="Route auf einen Blick" aside="12. Mai">
          <Figures>
            <Figure value="23" label="Stopps" icon={<IconMapPin />} />
            <Figure value="123,4" unit="km" label="Strecke" icon={<IconRoad />} tone="warning" />
          </Figures>
        </Card>
        <Card title="Stornierte Produkte">
          <Figures>
            <Figure value="1.250" label="Produkte" icon={<IconPackage />} onTap={doNothing} />
            <Figure value="3" label="Aufträge" onTap={doNothing} />
            <Figure value="2" label="Stopps" onTap={doNothing} />
          </Figures>
        </Card>
        <Card title="Finanzübersicht" onTap={doNothing}>
          <DataRow label="Barzahlung" value="1.250,00 €" />
          <DataRow
            label="Eingegangene Forderungen aus früheren Lieferungen"
            value="−20,00 €"
            tone="positive"
          />
          <DataRow label="Gesamt" value="1.230,00 €" isStrong />
        </Card>
        <Card title="Einführung" aside="1 von 4" exit={{ label: 'Quit', onTap: doNothing }}>
          So finden Sie sich in der App zurecht.
        </Card>
      </Cards>
    </Demo>
    <Demo name="Carousel">
      <CarouselDemo count={4} />
      <CarouselDemo count={300} />
    </Demo>
    <Demo name="Progress">
      <Progress percent={40} label="Warteschlange wird gesendet" />
      <Progress />
    </Demo>
    <Demo name="PhotoStrip">
      <PhotoStrip label="Foto" photos={PHOTOS} />
    </Demo>
    <Demo name="StarRating">
      <RatingDemo />
    </Demo>
  </>
)
