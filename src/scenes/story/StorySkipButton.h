#pragma once

class RZMenu;
class TapAction;

// The button in the upper right corner that skips a story; null without its picture.
RZMenu* createStorySkipButton(const TapAction& action, int touchPriority);
