/*
 * Passes the player's answer, yes, no or later, to RateUs and then closes the dialog, which
 * happens even when there is no RateUs to tell.
 */
#include "game/menus/dialogs/rate_us_dialog.h"
#include "game/menus/prompts/rate_us.h"

namespace Krell {

DESCRIBE(RateUsDialog, DialogPage) { MEMBERS(Rate_Yes, Rate_No, Rate_Later) }

void RateUsDialog::Rate_Yes()
{
    if (auto rating = RateUs::Instance()) rating->UserRequest_Rate();
    Close();
}
void RateUsDialog::Rate_No()
{
    if (auto rating = RateUs::Instance()) rating->UserRequest_DontRate();
    Close();
}
void RateUsDialog::Rate_Later()
{
    if (auto rating = RateUs::Instance()) rating->UserRequest_RateLater();
    Close();
}

} // namespace Krell
