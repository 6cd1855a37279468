// The help desk, where players write to people.
#pragma once

struct VimbelHelpShift {
    static void Init();  // nothing without its ids
    static bool IsActive();
    static void ShowConversation();
    static void ShowFAQs();
};
