#include "ui/scene/FullBox.h"

#include "data/user/UserDataManager.h"
#include "framework/core/TextFormat.h"
#include "ui/popup/UtilityForPopup.h"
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
        const auto no = screen.popups().closing();
        screen.popups().show(UtilityForPopup::createColorLabelOnlyConfirmPopup(
                                 question.title,
                                 {formatText(question.over, over), formatText(question.most, most)},
                                 screen.popups().closing(go), no, ScreenPopups::BUTTON_PRIORITY),
                             no);
    }
}
