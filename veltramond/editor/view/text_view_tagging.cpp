/*
 * Links tag aggregators to the view they serve: finds the view's own taggers among the language's
 * services, brings change notices to the user interface thread, and passes on changes of document.
 * The view is held weakly, so an aggregator may outlive it.
 */
#include "veltramond/editor/view/text_view_tagging.h"

#include "veltramond/editor/view/corvanta.h"
#include "veltramond/editor/view/lines/text_view_line_manager.h"
#include "veltramond/editor/view/service_manager.h"
#include "veltramond/editor/view/text_view.h"

#include <algorithm>

namespace veltramond::editor {

// Compares addresses: each type is expected to have one Type object.
static bool HasType(const std::vector<const Type*>& types, const Type& type) {
    return std::ranges::find(types, &type) != types.end();
}

// The view must already be owned by a Ref, or shared_from_this has nothing to share.
TextViewTaggers::TextViewTaggers(TextView& view)
    : view(std::static_pointer_cast<TextView>(view.shared_from_this())), thread(view.Corvanta().Thread()) {}

std::vector<Ref<text::Tagger>> TextViewTaggers::GetTaggers(const Type& tagType) const {
    std::vector<Ref<text::Tagger>> taggers;
    auto target = view.lock();
    if (!target) return taggers;
    for (const auto& provider : target->Corvanta().ServiceManager().GetServices<ITextViewTaggerProvider>(target.get())) {
        if (HasType(provider->TagTypes(), tagType)) taggers.push_back(provider->GetTagger(tagType, *target));
    }
    return taggers;
}

bool TextViewTaggers::IsProviderOf(const Type& tagType, const Ref<Object>& service) {
    auto provider = base::As<ITextViewTaggerProvider>(service);
    return provider && HasType(provider->TagTypes(), tagType);
}

void TextViewTaggers::Tell(const WeakRef<Object>& owner, std::function<void()> function) const {
    thread->Invoke(owner, [owner, view = view, function = std::move(function)] {
        auto target = view.lock();
        // Without a view there is no layout to wait for.
        if (!target) return function();
        target->ViewLineManager().RunOutsideLayout([owner, function] {
            // The owner may have gone while the call waited for the layout to end, so it is locked
            // again here.
            if (auto keep = owner.lock()) function();
        });
    });
}

// Reports later changes only; the aggregator gets its first document through DocumentOf.
Subscription TextViewTaggers::FollowDocument(std::function<void(const Ref<text::CodeDocument>&)> attach) const {
    auto target = view.lock();
    return target->Corvanta().DocumentChanged().Subscribe(
        [attach = std::move(attach)](Corvanta& corvanta, auto&) { attach(corvanta.Document()); });
}

Ref<text::CodeDocument> TextViewTaggers::DocumentOf(TextView& view) {
    return view.Corvanta().Document();
}

}  // namespace veltramond::editor
