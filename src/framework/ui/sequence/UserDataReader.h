#pragma once

#include "framework/ui/sequence/FileCursor.h"
#include "framework/ui/sequence/SSUserData.h"

// One entry of user data, as all animation files have it. Only texts lie otherwise in each kind of
// file: readText(cursor, length) reads them. "part" is the part's index, not checked yet.
template <class ReadText>
SSUserData readUserData(FileCursor& cursor, size_t& part, const ReadText& readText) {
    SSUserData data;
    const uint16_t kinds = cursor.u16();
    part = cursor.u16();
    if (kinds & SSUserData::INTEGER) {
        data.integer = cursor.s32();
    }
    if (kinds & SSUserData::RECTANGLE) {
        data.rectangle = {cursor.s32(), cursor.s32(), cursor.s32(), cursor.s32()};
    }
    if (kinds & SSUserData::POINT) {
        data.point = {cursor.s32(), cursor.s32()};
    }
    if (kinds & SSUserData::TEXT) {
        const size_t length = cursor.u16();
        data.text = readText(cursor, length);
    }
    return data;
}
