import {link, type ScreenTable} from '../navigation/screenTable'
import {ZorviRoutes as Routes} from '../navigation/ZorviRoutes'
import {placeholderFor} from '../standIns/placeholderScreens'

declare global {
  namespace ReactNavigation {
    interface RootParamList {
      AddBenefitScreen: undefined
      BenefitDetailsScreen: {benefitId: string}
      DocumentAddScreen: undefined
      DocumentViewScreen: {pageId: string}
      DocumentWriteScreen: {pageId: string}
      ManageBenefitScreen: {benefitId: string}
      WaiverScreen: undefined
      WaiverViewScreen: undefined
    }
  }
}

export const contentScreens = {
  AddBenefitScreen: {
    component: () => placeholderFor('AddBenefitScreen'),
    links: [link('GroupSettingsStack', Routes.Benefits_Add)],
    stacks: ['GroupSettingsStack'],
  },
  BenefitDetailsScreen: {
    component: () => placeholderFor('BenefitDetailsScreen'),
    links: [link('GroupSettingsStack', Routes.Benefits_Details)],
    stacks: ['GroupSettingsStack'],
  },
  DocumentAddScreen: {
    component: () => placeholderFor('DocumentAddScreen'),
    links: [link('GroupSettingsStack', Routes.GroupSettings_Page_Add)],
    stacks: ['GroupSettingsStack'],
  },
  DocumentViewScreen: {
    component: () => placeholderFor('DocumentViewScreen'),
    links: [link('GroupSettingsStack', Routes.GroupSettings_Page)],
    stacks: ['GroupSettingsStack'],
  },
  DocumentWriteScreen: {
    component: () => placeholderFor('DocumentWriteScreen'),
    links: [link('GroupSettingsStack', Routes.GroupSettings_Page_Edit)],
    stacks: ['GroupSettingsStack'],
  },
  ManageBenefitScreen: {
    component: () => placeholderFor('ManageBenefitScreen'),
    links: [link('GroupSettingsStack', Routes.Benefits_Edit)],
    stacks: ['GroupSettingsStack'],
  },
  WaiverScreen: {component: () => placeholderFor('WaiverScreen'), stacks: []},
  WaiverViewScreen: {
    component: () => placeholderFor('WaiverViewScreen'),
    links: [link('GroupSettingsStack', Routes.GroupSettings_WaiverView)],
    stacks: ['GroupSettingsStack', 'MyAccountStack'],
  },
} satisfies ScreenTable
