import { useIntl } from 'react-intl'
import { ListHeader } from '../../../kit/ListHeader'
import { ListRow } from '../../../kit/ListRow'
import { SizeView } from '../../../kit/SizeView'
import { getAdditionalMaterialsData, getHolderMaterialsData } from '../../../route/selectors'
import { getShownSizes, SIZE_ALIAS_FALLBACK } from '../../../stopService/pages/items/shownSizes'
import { bind } from '../../../store/bind'

/** What is on the truck beside the customers' orders. */
export const AdditionalMaterial = bind({
  additionalMaterials: getAdditionalMaterialsData,
  holderMaterials: getHolderMaterialsData,
})(({ additionalMaterials, holderMaterials }) => {
  const intl = useIntl()
  const { formatMessage, formatNumber } = intl
  const columns = [formatMessage({ id: 'driver.list.header.quantity' }), formatMessage({ id: 'loader.sku' })]
  return (
    <>
      {additionalMaterials.length > 0 && (
        <section>
          <ListHeader title={formatMessage({ id: 'additionalMaterial' })} columns={columns} />
          {additionalMaterials.map(({ id, boldTitle, normalTitle, unit, titleNumber }) => (
            <ListRow
              key={id}
              left={
                <SizeView
                  isLarge
                  sizes={[{ unit: unit ?? SIZE_ALIAS_FALLBACK, planned: formatNumber(titleNumber) }]}
                />
              }
              title={normalTitle}
              subtitle={boldTitle}
            />
          ))}
        </section>
      )}
      {holderMaterials.length > 0 && (
        <section>
          <ListHeader title={formatMessage({ id: 'additionalMaterial.implicit' })} columns={columns} />
          {holderMaterials.map(material => (
            <ListRow
              key={material.id}
              left={<SizeView isLarge sizes={getShownSizes(intl, material, true)} />}
              title={material.normalTitle}
              subtitle={material.boldTitle}
              details={
                material.description && `${formatMessage({ id: 'driver.transport' })} ${material.description}`
              }
            />
          ))}
        </section>
      )}
    </>
  )
})
