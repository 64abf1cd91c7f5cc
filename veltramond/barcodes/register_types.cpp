#include "veltramond/barcodes/register_types.h"

#include "veltramond/barcodes/bar_code.h"
#include "veltramond/barcodes/linear/codabar_symbology.h"
#include "veltramond/barcodes/linear/code128_symbology.h"
#include "veltramond/barcodes/linear/code39_symbology.h"
#include "veltramond/barcodes/linear/code93_symbology.h"
#include "veltramond/barcodes/linear/interleaved2of5_symbology.h"
#include "veltramond/barcodes/linear/retail_symbologies.h"
#include "veltramond/barcodes/qr/qr_code_symbology.h"
#include "veltramond/base/description.h"
#include "veltramond/platform/markup/markup.h"
#include "veltramond/platform/markup/theme.h"
#include "veltramond/platform/register_types.h"
#include "veltramond/ui/register_types.h"

namespace veltramond::barcodes {
namespace {

constexpr std::u16string_view Library = u"barcodes";

bool RegisterAll() {
    ui::RegisterTypes();
    base::Describe<BarCodeSymbology>(Library).Property(u"DisplayName", &BarCodeSymbology::DisplayName);
    base::DescribeAll<BarCode, CodabarSymbology, Code128Symbology, Code39ExtendedSymbology, Code39Symbology,
                      Code93ExtendedSymbology, Code93Symbology, Ean13Symbology, Ean8Symbology, Grid2DBarCodeSymbology,
                      Interleaved2of5Symbology, LinearBarCodeSymbology, QrCodeSymbology, RetailSymbology, UpcASymbology,
                      UpcESymbology>(Library);
    platform::Markup::SetContentProperty<BarCode>(u"Symbology");
    platform::Theme::AddLibrary("barcodes");
    return true;
}

}  // namespace

void RegisterTypes() {
    [[maybe_unused]] static const bool isRegistered = RegisterAll();
}

static const platform::LinkedLibrary linked(RegisterTypes);

}  // namespace veltramond::barcodes
