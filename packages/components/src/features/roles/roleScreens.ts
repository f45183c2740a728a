import {ZorviRoutes as Routes} from '@/model/navigation/links/ZorviRoutes'
import {link, type ScreenTable} from '@/model/navigation/screenTable'
import {MemberRolesScreen} from './list/MemberRolesScreen'
import {RolePermissionsScreen} from './permissions/RolePermissionsScreen'

declare global {
  namespace ReactNavigation {
    interface RootParamList {
      MemberRolesScreen: undefined
      RolePermissionsScreen: undefined
    }
  }
}

export const roleScreens = {
  MemberRolesScreen: {
    component: () => MemberRolesScreen,
    links: [link('GroupAdminStack', Routes.GroupAdmin_Roles)],
    stacks: ['GroupAdminStack'],
  },
  RolePermissionsScreen: {
    component: () => RolePermissionsScreen,
    links: [link('GroupAdminStack', Routes.GroupAdmin_Permissions)],
    stacks: ['everywhere'],
  },
} satisfies ScreenTable
