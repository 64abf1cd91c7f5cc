#pragma once

#include "veltramond/text/model/change_event_args.h"

namespace veltramond::ui {

using text::PropertyChangedEventArgs;

/// The arguments of an event whose handlers may prevent what is about to happen. Events pass them by reference, so that the
/// sender sees the answer.
struct CancelableEventArgs {
    bool cancel = false;
};

}  // namespace veltramond::ui
