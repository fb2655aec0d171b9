#pragma once

#include "framework/ui/scroll/WNScrollEventListener.h"

using LTScrollEventListener = lussetApp::ui::WNScrollEventListener;
