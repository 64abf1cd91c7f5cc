/*
 * Computes in a field of 256 elements and with polynomials over it. The field's constructor fills
 * a table of the powers of 2 and the table that reverses it, so that multiplying and inverting
 * come down to adding or subtracting exponents. Each polynomial keeps a pointer to its field,
 * which therefore has to outlive it. The operators build a plain vector and pass it to the
 * polynomial constructor, which strips leading zeros; Degree, IsZero and the division depend on
 * that.
 */
#include "veltramond/barcodes/qr/galois256_polynomial.h"

#include "veltramond/base/errors.h"
#include "veltramond/base/number_text.h"

#include <algorithm>
#include <functional>

namespace veltramond::barcodes {

// Both the highest element and the number of powers of 2 before they repeat.
static constexpr int NonZeroCount = 255;

// --- The field

Galois256PrimePolynomial::Galois256PrimePolynomial(int primePolynomial) {
    int power = 1;
    for (int exponent = 0; exponent <= NonZeroCount; ++exponent) {
        exponentToCoefficient[exponent] = static_cast<uint8_t>(power);
        // Power 255 is 1 again. It is stored above but not here, or the exponent of 1 would become
        // 255 instead of 0.
        if (exponent < NonZeroCount) coefficientToExponent[power & 0xFF] = static_cast<uint8_t>(exponent);
        power <<= 1;
        // Brings a power that has outgrown eight bits back into the field. With 0x11D, 0x80
        // doubles to 0x100 and becomes 0x1D.
        if (power > NonZeroCount) power ^= primePolynomial;
    }
}

uint8_t Galois256PrimePolynomial::Multiply(uint8_t left, uint8_t right) const {
    // 0 is no power of 2, so its entry in the exponent table means nothing.
    if (left == 0 || right == 0) return 0;
    // Multiplies by adding exponents. The sum can reach 508, so it wraps at 255: exponents 200 and
    // 100 give 45.
    return exponentToCoefficient[(coefficientToExponent[left] + coefficientToExponent[right]) % NonZeroCount];
}

uint8_t Galois256PrimePolynomial::GetCoefficient(int exponent) const {
    if (exponent < 0 || exponent > NonZeroCount) throw base::ArgumentOutOfRangeException(u"exponent");
    return exponentToCoefficient[exponent];
}

int Galois256PrimePolynomial::GetExponent(int coefficient) const {
    if (coefficient < 1 || coefficient > NonZeroCount) throw base::ArgumentOutOfRangeException(u"coefficient");
    return coefficientToExponent[coefficient];
}

uint8_t Galois256PrimePolynomial::GetInverseCoefficient(int coefficient) const {
    // The two exponents add up to 255, which is the element 1. For the element 1 itself the index
    // is 255, the extra entry at the end of the table. GetExponent rejects 0.
    return exponentToCoefficient[NonZeroCount - GetExponent(coefficient)];
}

Galois256Polynomial Galois256PrimePolynomial::Zero() const {
    return {*this, {0}};
}

Galois256Polynomial Galois256PrimePolynomial::CreateMonomial(int degree, uint8_t coefficient) const {
    if (degree < 0) throw base::ArgumentOutOfRangeException(u"degree");
    return Galois256Polynomial(*this, {1}).MultiplyByMonomial(degree, coefficient);
}

// --- Polynomials

Galois256Polynomial::Galois256Polynomial(const Galois256PrimePolynomial& prime, std::vector<uint8_t> given)
    : prime(&prime), coefficients(std::move(given)) {
    if (coefficients.empty()) throw base::ArgumentNullException(u"coefficients");
    // The search stops before the last coefficient, so one always remains: {0, 0, 5} becomes {5},
    // and {0, 0} becomes {0}.
    auto first = std::find_if(coefficients.begin(), coefficients.end() - 1, [](uint8_t each) { return each != 0; });
    coefficients.erase(coefficients.begin(), first);
}

void Galois256Polynomial::CheckField(const Galois256Polynomial& other) const {
    // Compares addresses, so two fields made from the same number still count as different.
    if (prime != other.prime) throw base::ArgumentException({}, u"Polynomials do not have same prime polynomial");
}

Galois256Polynomial operator^(const Galois256Polynomial& left, const Galois256Polynomial& right) {
    left.CheckField(right);
    bool isLeftLonger = left.Degree() >= right.Degree();
    auto sum = isLeftLonger ? left.coefficients : right.coefficients;
    const auto& other = isLeftLonger ? right.coefficients : left.coefficients;
    // Runs from the back because the constant terms are last, and lines up equal powers when the
    // lengths differ. Leading terms that cancel out are stripped by the constructor.
    std::transform(other.rbegin(), other.rend(), sum.rbegin(), sum.rbegin(), std::bit_xor());
    return {*left.prime, std::move(sum)};
}

Galois256Polynomial operator*(const Galois256Polynomial& left, const Galois256Polynomial& right) {
    left.CheckField(right);
    std::vector<uint8_t> product(left.coefficients.size() + right.coefficients.size() - 1);
    for (size_t i = 0; i < left.coefficients.size(); ++i) {
        for (size_t j = 0; j < right.coefficients.size(); ++j) {
            product[i + j] ^= left.prime->Multiply(left.coefficients[i], right.coefficients[j]);
        }
    }
    return {*left.prime, std::move(product)};
}

Galois256Polynomial operator%(const Galois256Polynomial& dividend, const Galois256Polynomial& divisor) {
    dividend.CheckField(divisor);
    if (divisor.IsZero()) throw base::ArgumentException({}, u"Divide by zero polynomial");
    const auto& field = *dividend.prime;
    // The leading coefficient is not 0 here, since leading zeros are stripped and the zero
    // polynomial was turned away above.
    uint8_t inverse = field.GetInverseCoefficient(divisor.coefficients.front());
    std::vector<uint8_t> rest = dividend.coefficients;
    size_t length = divisor.coefficients.size();
    // Long division: each round clears rest[i] by adding a multiple of the divisor. A dividend
    // shorter than the divisor skips the loop and is itself the remainder.
    for (size_t i = 0; i + length <= rest.size(); ++i) {
        uint8_t factor = field.Multiply(rest[i], inverse);
        for (size_t j = 0; j < length; ++j) rest[i + j] ^= field.Multiply(divisor.coefficients[j], factor);
    }
    return {field, std::move(rest)};
}

Galois256Polynomial Galois256Polynomial::MultiplyByMonomial(int degree, uint8_t coefficient) const {
    if (degree < 0) throw base::ArgumentException(u"degree", u"Degree value must be greater than or equal to 0.");
    auto product = coefficients;
    for (uint8_t& each : product) each = prime->Multiply(each, coefficient);
    // Zeros at the end raise every power by degree: {3, 1} with degree 2 becomes {3, 1, 0, 0}.
    product.resize(product.size() + static_cast<size_t>(degree));
    return {*prime, std::move(product)};
}

static std::u16string TermText(int exponent, int degree) {
    auto numberOf = [](int number) { return base::ToText(static_cast<int64_t>(number)); };
    if (degree == 0) return exponent == 0 ? u"1" : u"a^" + numberOf(exponent);
    if (exponent < 2) return (exponent == 1 ? u"ax^" : u"x^") + numberOf(degree);
    return u"a^" + numberOf(exponent) + (degree == 1 ? u"x" : u"x^" + numberOf(degree));
}

std::u16string Galois256Polynomial::ToString() const {
    std::u16string text;
    int degree = Degree();
    for (uint8_t coefficient : coefficients) {
        // Terms with coefficient 0 are left out, also because GetExponent would throw for them.
        // The zero polynomial thus gives an empty text.
        if (coefficient != 0) text += (text.empty() ? u"" : u" + ") + TermText(prime->GetExponent(coefficient), degree);
        --degree;
    }
    return text;
}

}  // namespace veltramond::barcodes
