#pragma once

#include <memory>
#include <utility>

/// Owns a manager that others reach through a pointer in the Context. That pointer is null while the
/// manager's constructor or destructor runs, and whenever there is none.
template <class Manager>
class Published {
public:
    explicit Published(Manager*& pointer) : pointer_(pointer) {}
    ~Published() { reset(); }

    /// Replaces an earlier one, which goes first.
    template <class Made = Manager, class... Arguments>
    void make(Arguments&&... arguments) {
        reset();
        manager_ = std::make_shared<Made>(std::forward<Arguments>(arguments)...);
        pointer_ = manager_.get();
    }

    void reset() {
        pointer_ = nullptr;
        manager_.reset();
    }

private:
    Manager*& pointer_;
    std::shared_ptr<Manager>
        manager_;  // never shared; this way the owner's header needs no more than its name
};
