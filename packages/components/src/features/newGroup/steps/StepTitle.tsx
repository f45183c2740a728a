import {Text} from 'react-native'
import {NewGroupStyles} from '../../../ui/layout/NewGroupStyles'

/** What a step asks for, and why. */
export function StepTitle({description, title}: {description?: string; title: string}) {
  return (
    <>
      <Text role="heading" style={NewGroupStyles.title}>
        {title}
      </Text>
      {description && <Text style={NewGroupStyles.description}>{description}</Text>}
    </>
  )
}
