/*
 * Stores the kind of sign-in and three tokens as separate records, with getters and setters that
 * pass straight through to them. The kind is a number in the main store, while the tokens are
 * texts in the alternate one. All four are written with Write::Later.
 */
#include "db/models/user/SnsSignIn.h"

#include "db/models/StoredValue.h"

namespace {

StoredValue<std::string> token(const char* key) {
    return StoredValue<std::string>(key, "", Store::Alternate, Write::Later);
}

// Without a record the kind reads as AUTH_SNS_TYPE_NONE, the same value that removal writes.
const StoredValue<int> kType("sns_authenticated_type_key", SnsSignIn::AUTH_SNS_TYPE_NONE,
                             Store::Main, Write::Later);
const auto kAuthenticate = token("sns_authenticate_token_key");
const auto kMigration = token("sns_migration_token_key");
const auto kBackup = token("sns_backup_token_key");

}  // namespace

int SnsSignIn::getAuthenticatedSnsType() {
    return kType();
}

void SnsSignIn::setAuthenticatedSnsType(int type) {
    kType.set(type);
}

std::string SnsSignIn::getSnsAuthenticateToken() {
    return kAuthenticate();
}

void SnsSignIn::setSnsAuthenticateToken(const std::string& token) {
    kAuthenticate.set(token);
}

std::string SnsSignIn::getSnsMigrationToken() {
    return kMigration();
}

void SnsSignIn::setSnsMigrationToken(const std::string& token) {
    kMigration.set(token);
}

std::string SnsSignIn::getSnsBackupToken() {
    return kBackup();
}

void SnsSignIn::setSnsBackupToken(const std::string& token) {
    kBackup.set(token);
}
