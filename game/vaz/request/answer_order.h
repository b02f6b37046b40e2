// Answers overtake one another. What replaces something that is shown is out of date once a later question about the
// same has been answered:
//
//     StartRoutine(VJVazGetMessages::send([this, question = m_lists.Ask()](int, const GetMessagesResponse* answer) {
//         if (answer && m_lists.IsNews(question)) Show(*answer);
//     }));
#pragma once
#include <map>

namespace Krell {

class AnswerOrder {
public:
    unsigned Ask() { return ++m_asked; }
    // For one answer that has come; `about` tells apart what has nothing to do with each other.
    bool IsNews(unsigned question, int about = 0)
    {
        auto& newest = m_answered[about];
        if (question <= m_outdated || question < newest) return false;
        newest = question;
        return true;
    }
    void Outdate() { m_outdated = m_asked; } // all that was asked until now
    void Outdate(int about) { m_answered[about] = ++m_asked; }

private:
    unsigned m_asked = 0, m_outdated = 0;
    std::map<int, unsigned> m_answered;
};

} // namespace Krell
