#pragma once

class Account;
class Context;

/// Lets the pilot save logbook, flight plans and aircraft to a file or his account, or load them from there.
/// Waits until he is done. Loading replaces the panels and the menu, and deletes every Aircraft: don't call
/// it from inside another dialog.
void runUserDataSync(Context& context, Account& account);
