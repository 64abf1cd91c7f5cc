/*
 * Computes with polynomials over the field of 256 elements, by way of tables of powers and
 * logarithms that are built at compile time. Products and remainders are worked out in plain byte
 * vectors, and the constructor then strips their leading zeros.
 */
#include "barcodes/qr/galois256_polynomial.h"

#include <algorithm>
#include <array>

namespace veltramond::barcodes {
namespace {

constexpr int NonZeroCount = 255;

struct Tables {
    std::array<uint8_t, NonZeroCount> powers{};
    std::array<uint8_t, 256> logarithms{};

    // Doubling 128 gives 256, which no longer fits a byte; the exclusive or with 0x11D makes it
    // 29, the power for exponent 8. Zero is no power, so its logarithm entry stays unset.
    constexpr Tables() {
        int power = 1;
        for (int exponent = 0; exponent < NonZeroCount; ++exponent) {
            powers[exponent] = static_cast<uint8_t>(power);
            logarithms[power] = static_cast<uint8_t>(exponent);
            power <<= 1;
            if (power > 255) power ^= 0x11D;
        }
    }
};
constexpr Tables tables;

}  // namespace

// The exponent must not be negative; 255 wraps round to 1.
uint8_t Galois256Polynomial::Power(int exponent) {
    return tables.powers[exponent % NonZeroCount];
}

uint8_t Galois256Polynomial::Multiply(uint8_t left, uint8_t right) {
    // Zero has no logarithm and needs its own answer.
    if (left == 0 || right == 0) return 0;
    return tables.powers[(tables.logarithms[left] + tables.logarithms[right]) % NonZeroCount];
}

Galois256Polynomial::Galois256Polynomial(std::vector<uint8_t> given) : coefficients(std::move(given)) {
    auto first = std::ranges::find_if(coefficients, [](uint8_t coefficient) { return coefficient != 0; });
    coefficients.erase(coefficients.begin(), first);
}

Galois256Polynomial operator*(const Galois256Polynomial& left, const Galois256Polynomial& right) {
    std::vector<uint8_t> product(left.coefficients.size() + right.coefficients.size());
    for (size_t i = 0; i < left.coefficients.size(); ++i) {
        for (size_t j = 0; j < right.coefficients.size(); ++j) {
            // Place 0 always stays zero and is stripped later.
            product[i + j + 1] ^= Galois256Polynomial::Multiply(left.coefficients[i], right.coefficients[j]);
        }
    }
    return Galois256Polynomial(std::move(product));
}

Galois256Polynomial operator%(const Galois256Polynomial& dividend, const Galois256Polynomial& divisor) {
    std::vector<uint8_t> rest = dividend.coefficients;
    size_t length = divisor.coefficients.size();
    for (size_t i = 0; i + length <= rest.size(); ++i) {
        // Copied first, because the leading 1 of the divisor turns rest[i] into 0 in the first
        // step.
        uint8_t factor = rest[i];
        for (size_t j = 0; j < length; ++j) rest[i + j] ^= Galois256Polynomial::Multiply(divisor.coefficients[j], factor);
    }
    return Galois256Polynomial(std::move(rest));
}

}  // namespace veltramond::barcodes
