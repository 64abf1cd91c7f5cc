/*
 * Describes the types of the barcode library to the markup system, once per process, however often
 * RegisterTypes is called.
 */
#include "barcodes/register_types.h"

#include "barcodes/bar_code.h"
#include "barcodes/linear/codabar_symbology.h"
#include "barcodes/linear/code128_symbology.h"
#include "barcodes/linear/code39_symbology.h"
#include "barcodes/linear/code93_symbology.h"
#include "barcodes/linear/interleaved2of5_symbology.h"
#include "barcodes/linear/retail_symbologies.h"
#include "barcodes/qr/qr_code_symbology.h"
#include "base/description.h"
#include "platform/markup/markup.h"
#include "platform/markup/theme.h"
#include "platform/register_types.h"
#include "ui/register_types.h"

namespace veltramond::barcodes {
namespace {

constexpr std::u16string_view Library = u"barcodes";

bool RegisterAll() {
    // The ui library goes first, before the types of this one are described.
    ui::RegisterTypes();
    base::Describe<BarCodeSymbology>(Library).Property(u"DisplayName", &BarCodeSymbology::DisplayName);
    // A new symbology has to join this list to be described with the others.
    base::DescribeAll<BarCode, CodabarSymbology, Code128Symbology, Code39ExtendedSymbology, Code39Symbology,
                      Code93ExtendedSymbology, Code93Symbology, Ean13Symbology, Ean8Symbology, Grid2DBarCodeSymbology,
                      Interleaved2of5Symbology, LinearBarCodeSymbology, QrCodeSymbology, RetailSymbology, UpcASymbology,
                      UpcESymbology>(Library);
    platform::Markup::SetContentProperty<BarCode>(u"Symbology");
    platform::Theme::AddLibrary("barcodes");
    // The value matters only as the initialiser of the static below.
    return true;
}

}  // namespace

void RegisterTypes() {
    // A local static is initialised on the first call alone, even with several threads.
    [[maybe_unused]] static const bool isRegistered = RegisterAll();
}

// Constructed during static initialisation, which hands RegisterTypes to the platform without a
// call from elsewhere in this file.
static const platform::LinkedLibrary linked(RegisterTypes);

}  // namespace veltramond::barcodes
