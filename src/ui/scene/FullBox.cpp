#include "ui/scene/FullBox.h"

#include "data/user/UserDataManager.h"
#include "framework/core/TextFormat.h"
#include "ui/popup/Popup.h"
#include "ui/scene/RZNormalScene.h"
#include "ui/scene/ScreenEntries.h"
#include "ui/widgets/RZPopupWindow.h"

void whenBoxAllows(RZNormalScene& screen, const RoomQuestion& question, FullBox full,
                   const std::function<void()>& go) {
    const UserDataObject user = UserDataManager::getInstance().createUserData();
    const int over = user.getOverCapacity();
    const int most = user.getAllowableMaxCharacterNumUpperLimit();
    if (over <= 0) {
        go();
    } else if (over >= most) {
        screen.replaceScene(ScreenEntries::fullBox.create(full));
    } else {
        screen.popups().show({.title = question.title,
                              .rows = {16, lines({formatText(question.over, over),
                                                  formatText(question.most, most)})},
                              .buttons = {Popup::yes(go), Popup::no()}});
    }
}
