/*
 * Compares the app's tables of operations with a list written out by hand. Both sides are brought
 * into the same shape, an object that maps each operation to an array of its path followed by its
 * sorted field names, and are then compared as a whole. Nothing is sent, and only names are
 * checked: the type of a field, or whether it may be left out, plays no part. A new, renamed or
 * removed operation therefore needs the same change in the list.
 */
import { expect, test } from 'vitest'
import { operationFields } from '@/types/fields'
import { operationPaths } from '@/types/operationPaths'

// The simulator takes its paths and fields from the app's own tables, so it would agree with a wrong entry.
// This is what the real servers expect: operation, path, fields.
const WIRE = `
controlDevice /equipment/controlDirect equipment_id gateway_id is_set ref_num num value types
controlDeviceBack /equipment/controlBack equipment_id gateway_id is_set ref_num num value types
controlSet /equipment/controlOnly equipment_id gateway_id is_set ref_num num value
androidControl /equipment/controlAndroid equipment_id is_set ref_num num value types gateway_id
controlCluster /equipment/clusterControl gateway_id types value equipment_list
setTempLimit /equipment/editAct equipment_id ref_num num value
getDeviceList /equipment/list
getAllDevicesData /equipment/listReal
getPanelList /equipment/listPanel
getZhGatewaySubDevice /equipment/listSon equipment_id
getDeviceDetail /equipment/detail equipment_id
getSomeDeviceState /equipment/listSome str
invisibleDevicesGet /equipment/listNonVirtual
showZhGatewaySubDevice /equipment/showEquipment equipment_id ref_num gateway_id equipment_show
modifyDeviceName /equipment/editName equipment_id equipment_name gateway_id
modifyDeviceRoom /equipment/editRoom equipment_id gateway_id room_id
equipmentBatchRoom /equipment/equipmentBatchRoom room_id equipment_list
replaceDevice /equipment/equipmentReplace equipment_id replace_id
deleteDevice /equipment/deleteEquipment equipment_id
creatDeviceGroups /equipment/addGroups equipment_id equipment_name equipment_groups room_id
editorDeviceGroups /equipment/editGroups equipment_id equipment_name equipment_groups room_id
euipmentSetSync /equipment/setSync equipment_id
generationDevice /equipment/forgeEquipment equipment_id equipment_name num types
creatGroupsByDimming /equipment/addDimmer equipment_id num equipment_groups
editorGroupsByDimming /equipment/editDimmer equipment_id num equipment_groups subid
getGroupsByDimming /equipment/getDimmer subid
getDeviceIsOnline /equipment/isOnline ref_num
getOffGridState /equipment/equipmentStatus ref_num
getDeviceHistory /equipment/getHistory ref_num num page
getLocalMusicList /equipment/getMusicList ref_num
addNewDevice /equipment/addCmd
stopAddNewDevice /equipment/stopCmd
gatewayIsOnline /equipment/gwOnline home
isOnlineGateway /equipment/someGwOnline ref_num
getDeviceVersion /equipment/osVer equipment_id
updateDeviceVersion /equipment/upVer equipment_id ver_id types
versionUpgradeGet /equipment/upGrade equipment_id
cancelPanelUpdate /equipment/upCancel equipment_id
matchingInfraredRemote /equipment/addHandset equipment_id ref_num ir_types brand_num
addInfraredSubDevice /equipment/IrEquipment equipment_id gateway_id ref_num room_id equipment_name model act_list
addInfraredSingleButton /equipment/addIrButton equipment_id ref_num num
controlInfrared /equipment/controlIr equipment_id ref_num num value
infraredCustomButtonGet /equipmentact/irActData equipment_id
functionalTypeConversion /equipmentact/typeEdit equipment_id num now_type
updateFuncNameByPanel /equipmentact/editActname equipment_id num show_name
updateFallDownPushTime /equipmentact/updateValueRange equipment_id is_set ref_num num value_range
getValueRangeDetail /equipmentact/valueRangeDetail equipment_id num
setValueRangeDetail /equipmentact/dataSet equipment_act_id data_set
setSceneValueRangeDetail /equipmentact/dataSetArr equipment_act_id data_set
configDataSync /equipmentact/actDataSync equipment_id gateway_id ref_num ui_types
getMemberList /equipmentuser/list equipment_id
getAllMemberData /equipmentuser/LockInfoList equipment_id
getMemberInfo /equipmentuser/detail equipment_user_id
addNewMember /equipmentuser/add equipment_id user_info
editorMember /equipmentuser/edit equipment_user_id user_info
deleteMember /equipmentuser/delete equipment_user_id
addLockID /equipmentuser/addLockid equipment_id equipment_user_id types info is_notice
editorLockID /equipmentuser/editLockid id info is_notice equipment_id
deleteLockID /equipmentuser/deleteLockid id
gatewayVerInfoGet /gateway/gatewayVer
getSceneList /groupsfunc/list room_id types
getSceneDetail /groupsfunc/detail groups_func_id
creatCustomScene /groupsfunc/create groups_func_id groups_func_name gateway_id ref_num room_id room_name types value info condition execute
editorCustomScene /groupsfunc/update groups_func_id groups_func_name gateway_id ref_num room_id room_name types value info condition execute
deleteCustomScene /groupsfunc/delete groups_func_id
controlScene /groupsfunc/controlDirect groups_func_id gateway_id ref_num
controlFixedScene /groupsfunc/controlRegular groups_func_id gateway_id ref_num value types
controlOfflineScene /groupsfunc/control groups_func_id num value types
enableAutoScene /groupsfunc/status groups_func_id value
sceneShowOrHide /groupsfunc/isShow groups_func_id ref_num is_show
sceneOtherSupport /groupsfunc/otherSupport groups_func_id other_support
editorSceneRefNum /groupsfunc/editRefNum groups_func_id gateway_id ref_num value
getBackupData /groupsfunc/backupsData
backupSceneData /groupsfunc/groupsfuncBackups
restoreSceneData /groupsfunc/groupsfuncRestore
homeListPage /home/listPage search page
creatHome /home/addhome home_name project_id
changeHome /home/switchhome home_id
updateHome /home/edithome home_id home_name project_id
deleteHome /home/deleteHome home_id
homeCopy /home/homeCopy home_id
getProjectList /project/list
getFloorList /room/floorList
getRoomList /room/list user_id home_role
addRoom /room/addroom room_name
editorRoom /room/editroom room_id room_name
deleteRoom /room/deleteRoom room_id
login /user/login phone password cid
register /user/logon phone user_name code password
getVerCode /user/get_code phone
getResetCode /user/pw_code phone
resetPassword /user/resetting phone code password
userTestOs /user/testOs types
usergwIp /user/gwIp
knxSyncInfo /user/syncInfo
debugPermissionValidation /user/authorization phone password
debugOpen /user/logs types
cancelAccount /user/logOff
cUserHome /user/userHome
sendUserCID /usercid/upCid cid
enablePushNotifications /usercid/isEnabled status cid
handOverHome /userhome/transferHome phone home_id
getDefaultHome /userhome/homeNewData
moveHomer /userhome/moveHome user_id
addSubAccount /userhome/addSubAccount phone
deleteSubAccount /userhome/moveSubAccount id
getSubAccountList /userhome/listSubAccount
getSubAccountRoom /userhome/subAccountRoom user_id
updateSubAccountRoomOwner /userhome/subAccountRoomOwner user_id room_id
getUsedSceneData /useroften/listScene
addCommonlyUsed /useroften/addUseroften info_id types
deleteUsedOtherData /useroften/deleteUseroften user_often_id
`

// The comparison works in both directions. An operation that is only in the list fails as missing,
// and one that is only in `operationPaths` fails as surplus. The same holds for a single field:
// `controlSet` differs from `controlDevice` in its path and in lacking `types`, so adding that
// field to its entry would fail here. An entry in `operationFields` that has no path goes
// unnoticed, because the loop starts from the paths.
test('every operation has the path and the fields that the servers know', () => {
  // `trim` removes the line breaks at both ends of the template, which would otherwise give
  // entries with an empty name and no path. Each line is split at single spaces, so a doubled or
  // trailing space would count as a field with an empty name and fail. The path is taken out
  // before sorting and stays first: `homeListPage /home/listPage search page` becomes the path,
  // then `page`, then `search`. A line without fields gives an array that holds only the path.
  const known = WIRE.trim()
    .split('\n')
    .map((line) => line.split(' '))
    .map(([name, path, ...fields]) => [name, [path, ...fields.sort()]])
  // Going through the table itself, and not through the names in the list, is what brings
  // operations to light that the list doesn't have.
  const used = Object.entries(operationPaths).map(([name, path]) => {
    // The cast only satisfies the compiler, as `Object.entries` gives plain strings for keys. If
    // an operation had a path but no entry in `operationFields`, taking `entries` from undefined
    // would throw, and the test would fail with that error instead of a comparison.
    const { entries } = operationFields[name as keyof typeof operationPaths]
    // Arrays are compared position by position, so the fields are sorted here as they are in the
    // list. The order in which an entry declares them then makes no difference: `androidControl`
    // may name `gateway_id` last and `controlDevice` may name it second.
    return [name, [path, ...Object.keys(entries).sort()]]
  })
  // As objects, the two sides may have their operations in a different order, and a failure shows
  // the difference under the operation's name. If the list had two lines for one name, the later
  // would silently win, so each name should appear there once.
  expect(Object.fromEntries(used)).toEqual(Object.fromEntries(known))
})
