#pragma once

#include "db/master/MstChatStamp.h"
#include "db/models/Rows.h"

// The pictures of the alliance chat, which can also be read aloud.
class MstChatStampModel : public masterdb9::MstChatStamp {
public:
    using MstChatStamp::MstChatStamp;

    // A blank for an unknown stamp, so that the voice has something to say.
    static std::string getSpeechText(int stampId) {
        return findRows<MstChatStamp>(ServerId == stampId).first(&MstChatStamp::toSpeech, " ");
    }
};
