import {ZorviRoutes as Routes} from '@/model/navigation/links/ZorviRoutes'
import {link, type ScreenTable} from '@/model/navigation/screenTable'
import {BenefitDetailsScreen} from './benefits/BenefitDetailsScreen'
import {AddBenefitScreen, ManageBenefitScreen} from './benefits/ManageBenefit'
import {DocumentViewScreen} from './pages/DocumentViewScreen'
import {DocumentAddScreen, DocumentWriteScreen} from './pages/DocumentWriteScreen'
import {WaiverScreen} from './waivers/WaiverScreen'
import {WaiverViewScreen} from './waivers/WaiverViewScreen'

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
      WaiverViewScreen: {communityId: string}
    }
  }
}

export const contentScreens = {
  AddBenefitScreen: {
    component: () => AddBenefitScreen,
    links: [link('GroupSettingsStack', Routes.Benefits_Add)],
    stacks: ['GroupSettingsStack'],
  },
  BenefitDetailsScreen: {
    component: () => BenefitDetailsScreen,
    links: [link('GroupSettingsStack', Routes.Benefits_Details)],
    stacks: ['GroupSettingsStack'],
  },
  DocumentAddScreen: {
    component: () => DocumentAddScreen,
    links: [link('GroupSettingsStack', Routes.GroupSettings_Page_Add)],
    stacks: ['GroupSettingsStack'],
  },
  DocumentViewScreen: {
    component: () => DocumentViewScreen,
    links: [link('GroupSettingsStack', Routes.GroupSettings_Page)],
    stacks: ['GroupSettingsStack'],
  },
  DocumentWriteScreen: {
    component: () => DocumentWriteScreen,
    links: [link('GroupSettingsStack', Routes.GroupSettings_Page_Edit)],
    stacks: ['GroupSettingsStack'],
  },
  ManageBenefitScreen: {
    component: () => ManageBenefitScreen,
    links: [link('GroupSettingsStack', Routes.Benefits_Edit)],
    stacks: ['GroupSettingsStack'],
  },
  WaiverScreen: {component: () => WaiverScreen, stacks: []},
  WaiverViewScreen: {
    component: () => WaiverViewScreen,
    links: [link('GroupSettingsStack', Routes.GroupSettings_WaiverView)],
    stacks: ['GroupSettingsStack', 'MyAccountStack'],
  },
} satisfies ScreenTable
