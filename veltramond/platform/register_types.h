#pragma once

namespace veltramond::platform {

/// Tells markup, bindings and stored files about the classes of this library, and reads its themes. Another call does
/// nothing. Each library has one, which calls those of the libraries below it.
void RegisterTypes();

/// Whoever links a library has its types: those of all are registered before anything needs them.
class LinkedLibrary {
public:
    explicit LinkedLibrary(void (*registerTypes)()) : registerTypes(registerTypes), next(first) { first = this; }
    LinkedLibrary(const LinkedLibrary&) = delete;
    static void RegisterAll();

private:
    void (*registerTypes)();
    LinkedLibrary* next;
    static constinit inline LinkedLibrary* first = nullptr;
};

}  // namespace veltramond::platform
