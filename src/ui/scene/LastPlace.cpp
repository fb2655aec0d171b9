/*
 * Keeps one function that builds the last place anew on demand; home steps in when none is set or
 * it returns null.
 */
#include "ui/scene/LastPlace.h"

#include "ui/scene/ScreenEntries.h"

namespace {

std::function<RZSceneBase*()> s_create;

}  // namespace

void LastPlace::set(std::function<RZSceneBase*()> create) {
    s_create = std::move(create);
}

RZSceneBase* LastPlace::create() {
    RZSceneBase* const place = s_create ? s_create() : nullptr;
    return place ? place : ScreenEntries::home.create(ScreenEntries::CREATE_FROM_SCREEN);
}
