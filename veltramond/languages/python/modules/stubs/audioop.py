# 2 3

class error(Exception): "Raised for sounds that cannot be read."


def add(fragment1, fragment2, width): "Add two sounds."; return b''
def adpcm2lin(adpcmfragment, width, state): "Decode ADPCM."; return (b'', (0, 0))
def alaw2lin(fragment, width): "Decode A-law."; return b''
def avg(fragment, width): "Return the average sample."; return 0
def avgpp(fragment, width): "Return the average distance of peaks."; return 0
def bias(fragment, width, bias): "Add a number to each sample."; return b''
def byteswap(fragment, width): "Turn the bytes of each sample around."; return b''
def cross(fragment, width): "Return how often the sound crosses zero."; return 0
def findfactor(fragment, reference): "Return how much louder one sound is."; return 0.0
def findfit(fragment, reference): "Return where a sound fits into another."; return (0, 0.0)
def findmax(fragment, length): "Return where a sound is loudest."; return 0
def getsample(fragment, width, index): "Return a sample."; return 0
def lin2adpcm(fragment, width, state): "Encode as ADPCM."; return (b'', (0, 0))
def lin2alaw(fragment, width): "Encode as A-law."; return b''
def lin2lin(fragment, width, newwidth): "Change the size of the samples."; return b''
def lin2ulaw(fragment, width): "Encode as u-law."; return b''
def max(fragment, width): "Return the loudest sample."; return 0
def maxpp(fragment, width): "Return the largest distance of peaks."; return 0
def minmax(fragment, width): "Return the smallest and the largest sample."; return (0, 0)
def mul(fragment, width, factor): "Make a sound louder."; return b''
def ratecv(fragment, width, nchannels, inrate, outrate, state, weightA=1, weightB=0): "Change the rate."; return (b'', None)
def reverse(fragment, width): "Turn a sound around."; return b''
def rms(fragment, width): "Return how loud a sound is."; return 0
def tomono(fragment, width, lfactor, rfactor): "Make one channel of two."; return b''
def tostereo(fragment, width, lfactor, rfactor): "Make two channels of one."; return b''
def ulaw2lin(fragment, width): "Decode u-law."; return b''
