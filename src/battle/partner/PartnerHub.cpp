#include "battle/partner/PartnerHub.h"

namespace Quest {

void PartnerHub::send(LogEntry) {}

}  // namespace Quest
