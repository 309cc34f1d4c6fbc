/*
 * Turns a count into a short label: 99 stays, 100 reads "99+".
 */
#include "game/Kit/NotificationIndicator.h"

namespace tindlewick::kit {

COMPONENT(NotificationIndicator, Component)

void NotificationIndicator::Init(int amount) { _amountText->setText(amount > 99 ? "99+" : std::to_string(amount)); }

}
