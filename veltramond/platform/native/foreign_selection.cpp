#include "veltramond/platform/native/foreign_selection.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>
#include <chrono>
#include <cstdlib>
#include <map>
#include <poll.h>
#include <span>
#include <string_view>
#include <utility>
#include <vector>
#include <xcb/xcb.h>

namespace veltramond::platform {

namespace {

using Clock = std::chrono::steady_clock;
using std::chrono::milliseconds;

struct Freed {
    void operator()(void* memory) const { std::free(memory); }
};
template <class T>
std::unique_ptr<T, Freed> Own(T* memory) {
    return std::unique_ptr<T, Freed>(memory);
}

/// Asks the owner of one selection. It has a connection of its own, because Qt takes all events from the other one.
class SelectionReader {
public:
    SelectionReader(std::string_view name, QClipboard::Mode mode)
        : connection(xcb_connect(nullptr, nullptr)), selection(FindAtom(name)) {
        // Whoever copies something answers again, and a new program may have got the number of one that hung.
        QObject::connect(QGuiApplication::clipboard(), &QClipboard::changed, [this, mode](QClipboard::Mode changed) {
            if (changed == mode) silentOwner = XCB_NONE;
        });
    }
    ~SelectionReader() { xcb_disconnect(connection); }
    SelectionReader(const SelectionReader&) = delete;

    bool IsConnected() const { return !xcb_connection_has_error(connection); }

    xcb_window_t Owner() const {
        auto reply = Own(xcb_get_selection_owner_reply(connection, xcb_get_selection_owner(connection, selection), nullptr));
        return reply ? reply->owner : XCB_NONE;
    }

    /// The forms in which it has the selection: their MIME types and what the owner calls them.
    std::map<QString, xcb_atom_t> FormsOf(xcb_window_t owner) {
        // Every program can tell them at once. So long it may be busy.
        constexpr milliseconds Patience(1000);
        auto data = Read(owner, targets, Patience);
        std::span atoms(reinterpret_cast<const xcb_atom_t*>(data.data()),
                        static_cast<size_t>(data.size()) / sizeof(xcb_atom_t));
        std::vector<xcb_get_atom_name_cookie_t> requests;  // all at once, for slow networks
        for (auto atom : atoms) requests.push_back(xcb_get_atom_name(connection, atom));

        std::map<QString, xcb_atom_t> forms;
        for (size_t i = 0; i < atoms.size(); ++i) {
            auto reply = Own(xcb_get_atom_name_reply(connection, requests[i], nullptr));
            if (!reply) continue;
            std::string_view name(xcb_get_atom_name_name(&*reply),
                                  static_cast<size_t>(xcb_get_atom_name_name_length(&*reply)));
            if (name == "UTF8_STRING") name = "text/plain;charset=utf-8";
            if (name == "STRING") name = "text/plain";
            forms[QString::fromLatin1(name.data(), static_cast<qsizetype>(name.size()))] = atoms[i];
        }
        return forms;
    }

    /// Empty when the owner refuses, or does not answer in time. From then on nobody waits for it until it does.
    QByteArray Read(xcb_window_t owner, xcb_atom_t target, milliseconds patience) {
        if (owner == silentOwner && !Await(awaitedEvent, {})) return {};
        silentOwner = owner;
        Ask(target);
        if (!Await(XCB_SELECTION_NOTIFY, patience)) return {};
        auto [data, type] = TakeProperty();
        if (type == incremental) {
            // In pieces: each comes when the one before is gone, and an empty one ends them.
            data.clear();
            while (true) {
                if (!Await(XCB_PROPERTY_NOTIFY, patience)) return {};
                auto piece = TakeProperty().first;
                if (piece.isEmpty()) break;
                data += piece;
            }
        }
        xcb_destroy_window(connection, window);
        silentOwner = XCB_NONE;
        return data;
    }

private:
    xcb_atom_t FindAtom(std::string_view name) const {
        auto request = xcb_intern_atom(connection, false, static_cast<uint16_t>(name.size()), name.data());
        auto reply = Own(xcb_intern_atom_reply(connection, request, nullptr));
        if (!reply) return XCB_ATOM_NONE;
        return reply->atom;
    }

    /// Each question has a window of its own, so that no late answer is taken for another one's. The window of a silent
    /// owner stays, because some programs end when they find it gone.
    void Ask(xcb_atom_t target) {
        window = xcb_generate_id(connection);
        auto root = xcb_setup_roots_iterator(xcb_get_setup(connection)).data->root;
        constexpr uint32_t Events = XCB_EVENT_MASK_PROPERTY_CHANGE;
        xcb_create_window(connection, 0, window, root, 0, 0, 1, 1, 0, XCB_WINDOW_CLASS_INPUT_ONLY, 0, XCB_CW_EVENT_MASK,
                          &Events);
        xcb_convert_selection(connection, window, selection, target, property, XCB_CURRENT_TIME);
        xcb_flush(connection);
    }

    bool IsAwaited(const xcb_generic_event_t& event) const {
        if ((event.response_type & 0x7f) != awaitedEvent) return false;
        if (awaitedEvent == XCB_SELECTION_NOTIFY)
            return reinterpret_cast<const xcb_selection_notify_event_t&>(event).requestor == window;
        const auto& change = reinterpret_cast<const xcb_property_notify_event_t&>(event);
        return change.window == window && change.state == XCB_PROPERTY_NEW_VALUE;
    }

    bool Await(uint8_t eventType, milliseconds patience) {
        awaitedEvent = eventType;
        auto end = Clock::now() + patience;
        while (IsConnected()) {
            while (auto event = Own(xcb_poll_for_event(connection))) {
                if (IsAwaited(*event)) return true;
            }
            auto left = std::chrono::ceil<milliseconds>(end - Clock::now());
            if (left.count() <= 0) break;
            pollfd ready{xcb_get_file_descriptor(connection), POLLIN, 0};
            poll(&ready, 1, static_cast<int>(left.count()));
        }
        return false;
    }

    /// The data that the owner has put down, and their type.
    std::pair<QByteArray, xcb_atom_t> TakeProperty() {
        auto request = xcb_get_property(connection, true, window, property, XCB_ATOM_ANY, 0, INT32_MAX / 4);
        auto reply = Own(xcb_get_property_reply(connection, request, nullptr));
        if (!reply) return {};
        return {
            QByteArray(static_cast<const char*>(xcb_get_property_value(&*reply)), xcb_get_property_value_length(&*reply)),
            reply->type};
    }

    xcb_connection_t* connection;
    xcb_atom_t selection;
    xcb_atom_t targets = FindAtom("TARGETS");
    xcb_atom_t incremental = FindAtom("INCR");
    xcb_atom_t property = FindAtom("VELTRAMOND_SELECTION");
    xcb_window_t window = XCB_NONE;
    uint8_t awaitedEvent = 0;
    xcb_window_t silentOwner = XCB_NONE;
};

/// Data that are read when somebody wants them.
class ForeignData final : public QMimeData {
public:
    ForeignData(SelectionReader& reader, xcb_window_t owner) : reader(reader), owner(owner), forms(reader.FormsOf(owner)) {}

    QStringList formats() const override {
        QStringList types;
        for (const auto& form : forms) types.append(form.first);
        return types;
    }

protected:
    QVariant retrieveData(const QString& type, QMetaType) const override {
        // They may have to be made first, and each piece may come over a slow network.
        constexpr milliseconds Patience(5000);
        auto form = forms.find(type);
        if (form == forms.end()) return {};
        auto data = reader.Read(owner, form->second, Patience);
        if (form->second == XCB_ATOM_STRING) return QString::fromLatin1(data);
        return data;
    }

private:
    SelectionReader& reader;
    xcb_window_t owner;
    std::map<QString, xcb_atom_t> forms;
};

SelectionReader& ReaderOf(DesktopSelection selection) {
    if (selection == DesktopSelection::Primary) {
        static SelectionReader primary("PRIMARY", QClipboard::Selection);
        return primary;
    }
    static SelectionReader clipboard("CLIPBOARD", QClipboard::Clipboard);
    return clipboard;
}

}  // namespace

std::shared_ptr<const QMimeData> ReadForeignSelection(DesktopSelection selection) {
    auto* desktop = qGuiApp->nativeInterface<QNativeInterface::QX11Application>();
    if (!desktop || !desktop->connection()) return nullptr;  // without a display, Qt may have only half of one
    auto& reader = ReaderOf(selection);
    if (!reader.IsConnected()) return nullptr;
    auto owner = reader.Owner();
    // This very thread would have to answer.
    const auto* setup = xcb_get_setup(desktop->connection());
    bool isOwn = (owner & ~setup->resource_id_mask) == setup->resource_id_base;
    if (!owner || isOwn) return nullptr;
    return std::make_shared<ForeignData>(reader, owner);
}

}  // namespace veltramond::platform
