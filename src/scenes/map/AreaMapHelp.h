#pragma once

#include <functional>

#include "ui/widgets/TapAction.h"

class RZPopupWindow;

// What explains the special island: a menu of topics, a picture of each, and somebody who talks
// about the tabs on the first visit.
namespace AreaMapHelp {

RZPopupWindow* createMenu(const std::function<void(int topic)>& choose, const TapAction& close,
                          int priority);
RZPopupWindow* createTopic(int topic, const TapAction& close, int priority);
RZPopupWindow* createForColosseum(const TapAction& close, int priority);

constexpr const char* kTabTalk = "ui_tutorial_tullo_talk_01.ssd";
bool isTabTalkOver();
void endTabTalk();

}  // namespace AreaMapHelp
