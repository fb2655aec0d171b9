#pragma once

#include <functional>

class CharacterDataDetail;
class RZPopupWindow;

// What a character would do as a supporter, before he becomes one.
RZPopupWindow* createSupporterPopup(const CharacterDataDetail& character,
                                    std::function<void()> select, std::function<void()> back,
                                    int priority);
