#include "tests/kit/PlayerDatabase.h"

#include "db/models/AccountCache.h"
#include "db/user/KorvelDatabase.h"
#include "framework/core/KorvelCommon.h"
#include "net/stores/ObfuscatedKVS.h"

static void emptyStores() {
    for (const bool isAlternate : {false, true}) {
        dal::kvs::ObfuscatedKVS::destroy(isAlternate);
    }
}

PlayerDatabase::PlayerDatabase() : m_keyBefore(KorvelCommon::m_app_secret_data_key) {
    // Where a test on the phone has left its stores open, they would still be used.
    emptyStores();
    KorvelCommon::m_app_secret_data_key = "0123456789abcdef01234567";
    open<korveldb::KorvelDatabase>("korvel.db");
}

PlayerDatabase::~PlayerDatabase() {
    for (const auto& close : m_close) {
        close();
    }
    AccountCache::emptyAll();
    emptyStores();
    KorvelCommon::m_app_secret_data_key = m_keyBefore;
}
