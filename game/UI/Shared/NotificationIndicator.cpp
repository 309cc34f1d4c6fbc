/*
 * Caps the shown amount: 99 stays "99", 100 becomes "99+".
 */
#include "game/UI/Shared/NotificationIndicator.h"

namespace tindlewick::shared {

COMPONENT(NotificationIndicator, Component)

void NotificationIndicator::Init(int amount) { _amountText->setText(amount > 99 ? "99+" : std::to_string(amount)); }

}
