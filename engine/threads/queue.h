// Queue: many threads put in, one takes out, nobody waits for a lock. What one thread puts in comes out in its order.
#pragma once
#include <atomic>
#include <optional>
#include <utility>

namespace engine {

template<class T> class Queue {
public:
    Queue() = default;
    Queue(const Queue&) = delete;
    ~Queue()
    {
        while (Pop()) {
        }
    }

    void Push(T value) // any thread
    {
        Node* node = new Node{std::move(value), m_newest.load(std::memory_order_relaxed)};
        while (
            !m_newest.compare_exchange_weak(node->next, node, std::memory_order_release, std::memory_order_relaxed)) {
        }
    }

    std::optional<T> Pop() // always the same thread
    {
        if (!m_oldest) // take all at once and turn them round
            for (Node* node = m_newest.exchange(nullptr, std::memory_order_acquire); node;)
                m_oldest = std::exchange(node, std::exchange(node->next, m_oldest));
        if (!m_oldest) return std::nullopt;
        Node* node = std::exchange(m_oldest, m_oldest->next);
        std::optional<T> value(std::move(node->value));
        delete node;
        return value;
    }

private:
    struct Node {
        T value;
        Node* next;
    };
    std::atomic<Node*> m_newest = nullptr;
    Node* m_oldest = nullptr; // taken, in order
};

} // namespace engine
