namespace SoundKit;

// Voices of animals, horses first.
sealed partial class Effects
{
    /// <summary>
    /// How a horse makes a sound. Pitches: a few points in Hz, from beginning to end. After a steady start (until ShakeStart, a fraction of the length)
    /// the voice shakes, at a rate that goes from FirstShakeRate to LastShakeRate per second: the pitch rises and falls by PitchDepth in every shake, and
    /// GapDepth mutes the voice between two, for longer the larger GapWidth is. Resonances: those of the long head, levels in decibels; over time, Dulling
    /// fades the high ones. Rise: how far below its pitch the voice begins. Fade: two fractions of the length, and the exponent of the fade-out.
    /// </summary>
    sealed record HorseVoice(double[] Pitches, double ShakeStart, double FirstShakeRate, double LastShakeRate, double PitchDepth, double GapDepth, double GapWidth,
        double Breath, double Dulling, (double Hertz, double Q, double Level)[] Resonances)
    {
        public double Rise { get; init; }
        public (double In, double Out, double Bend) Fade { get; init; } = (0.04, 0.25, 1);
    }

    static readonly Dictionary<string, HorseVoice> horseVoices = new()
    {
        ["neigh"] = new([457, 596, 562, 480, 294], 0.11, 11.6, 7.9, 0.31, 0.75, 0.54, 0.41, 10,
            [(406, 3.9, -31), (1069, 10.7, -28.4), (1847, 10.3, -0.8), (3698, 11.2, -13.5), (5632, 4.6, -46)]) { Rise = 0.24 },
        ["whinny"] = new([481, 684, 621, 406, 521], 0.165, 8.9, 9.8, 0.29, 0.53, 2.4, 0.41, 10.6,
            [(440, 5.5, -37), (1360, 1.3, -46.5), (1667, 9.4, -10), (4013, 11.3, -21.4), (6125, 7.6, -43)]) { Rise = 0.09 },
        ["nicker"] = new([223, 238, 265, 208, 45], 0.085, 16.3, 11, 0.47, 0.73, 1.3, 0.42, 7.8,
            [(337, 7.9, -2.9), (1059, 8.6, -5.8), (2033, 11.4, -12.8), (3650, 10.9, -14.4)]),
        ["snort"] = new([293, 43, 46], -1, 63.7, 15.7, 0.25, 0.97, 0.23, 0.96, -4.6,
            [(290, 1.3, -7.7), (735, 4.6, -2.9), (2787, 5, -0.9), (4409, 2.6, -38)]) { Fade = (0.13, 0.35, 1.2) },
    };

    /// <summary>A horse's voice: a buzzing throat and breath, filtered by the resonances of its head.</summary>
    float[] Horse()
    {
        if (!horseVoices.TryGetValue(Text("kind", "neigh"), out HorseVoice? voice)) throw new FormatException($"unknown kind of horse sound \"{Text("kind", "")}\"");
        double size = Number("size", 1), length = Number("until", seconds) - Number("at", 0), phase = 0, shake = 0, drift = 0;
        float[] x = new float[Dsp.Samples(length)];
        Biquad[] filters = [.. voice.Resonances.Select(resonance => Biquad.BandPass(resonance.Hertz / size, resonance.Q))];
        for (int i = 0; i < x.Length; i++)
        {
            double t = (double)i / x.Length, position = t * (voice.Pitches.Length - 1), shakeDepth = Math.Clamp((t - voice.ShakeStart) * 4, 0, 1);
            int point = (int)position;
            double ease = (1 - Math.Cos(Math.PI * (position - point))) / 2;
            shake += (voice.FirstShakeRate + (voice.LastShakeRate - voice.FirstShakeRate) * t) / Dsp.SampleRate * Math.Min(1, shakeDepth * 8);
            double arch = Math.Sin(Math.PI * (shake % 1));
            drift += (Noise() * 0.6 - drift) * 0.0006;
            double rise = voice.Rise * Math.Pow(Math.Max(0, 1 - i / (0.08 * Dsp.SampleRate)), 2);
            double step = voice.Pitches[point] * Math.Pow(voice.Pitches[point + 1] / voice.Pitches[point], ease) / size
                * (1 + voice.PitchDepth * shakeDepth * (arch - 0.6) + drift - rise) / Dsp.SampleRate;
            phase = (phase + step) % 1;
            // A sawtooth wave with its edge rounded off, as high notes would alias otherwise.
            double jump = phase < step ? phase / step : phase > 1 - step ? (phase - 1) / step : 1;
            double buzz = 2 * phase - 1 - (phase < step ? 2 * jump - jump * jump - 1 : phase > 1 - step ? jump * jump + 2 * jump + 1 : 0);
            double envelope = (1 - voice.GapDepth * shakeDepth * (1 - Math.Pow(arch, voice.GapWidth)))
                * Math.Min(1, t / voice.Fade.In) * Math.Pow(Math.Min(1, (1 - t) / voice.Fade.Out), voice.Fade.Bend);
            float input = (float)((buzz * (1 - voice.Breath) + Noise() * voice.Breath) * envelope);
            for (int k = 0; k < filters.Length; k++) x[i] += filters[k].Next(input) * Dsp.Gain(voice.Resonances[k].Level - voice.Dulling * t * k);
        }
        float[] y = Empty();
        Overlay(y, Dsp.Fade(x, 0.01, 0.05), 0);
        return y;
    }

    /// <summary>A very short tone that swells and fades. Crickets chirp with series of them.</summary>
    static float[] Stroke(double hertz, double length)
    {
        float[] x = new float[Dsp.Samples(length)];
        for (int i = 0; i < x.Length; i++)
        {
            double t = (double)i / x.Length;
            x[i] = (float)(Math.Sin(2 * Math.PI * hertz * (1 - 0.03 * t) * i / Dsp.SampleRate) * Math.Pow(Math.Sin(Math.PI * t), 0.7));
        }
        return x;
    }

    /// <summary>Crickets, each with its own pitch, pace and distance. A chirp is a quick series of strokes.</summary>
    float[] Crickets()
    {
        float[] x = Empty();
        for (int cricket = 0; cricket < Number("count", 5); cricket++)
        {
            double pitch = Between(4000, 5200), volume = Math.Pow(Between(0.2, 0.7), 2), strokeLength = 1 / Between(70, 84), start = Between(0, seconds);
            int strokes = random.Next(11, 21), chirps = (int)Math.Round(seconds * Between(1.2, 2));
            for (int chirp = 0; chirp < chirps; chirp++)
                for (int s = 0; s < strokes; s++)
                    Overlay(x, Stroke(pitch, strokeLength * 0.45), (start + (chirp + Between(0, 0.12)) * seconds / chirps) % seconds + s * strokeLength,
                        (float)(volume * Between(0.7, 1)));
        }
        return x;
    }

    /// <summary>An animal that calls once or several times. "calls" lists the length of each call.</summary>
    float[] Calls()
    {
        float[] x = Empty();
        double at = 0;
        foreach (double length in Numbers("calls"))
        {
            Overlay(x, Call(length, Numbers("pitch", "400"), Numbers("throat"), Number("buzz", 0.3), Number("breath", 0.05), Number("rough", 0.01),
                Number("narrow", 3), Number("peak", 0.3), Number("flutter", 0)), at, (float)Between(0.8, 1));
            at += length + Number("pause", 0.1);
        }
        return x;
    }

    /// <summary>
    /// One call of an animal. The pitch glides through its points, and the throat resonates in narrow bands. Buzz ranges from 0, a
    /// whistle, to nearly 1, a rasp; breath is the share of air; rough varies each cycle of the voice a little; peak is the position of
    /// the loudest moment; flutter is how often per second the voice swells and fades.
    /// </summary>
    float[] Call(double length, double[] pitch, double[] throat, double buzz = 0.05, double breath = 0, double rough = 0,
        double narrow = 3, double peak = 0.5, double flutter = 0)
    {
        float[] x = new float[Dsp.Samples(length)];
        Biquad[] bands = [.. throat.Select(hertz => Biquad.BandPass(hertz, narrow))];
        double phase = 0, jitter = 0, detune = Between(0.97, 1.03);
        for (int i = 0; i < x.Length; i++)
        {
            double t = (double)i / x.Length, position = t * (pitch.Length - 1), from = pitch[(int)position], to = pitch[(int)Math.Ceiling(position)];
            phase += detune * from * Math.Pow(to / from, position % 1) * (1 + jitter) / Dsp.SampleRate;
            if (phase >= 1) (phase, jitter) = (phase - 1, rough * Noise());
            double angle = 2 * Math.PI * phase, envelope = t < peak ? t / peak : (1 - t) / (1 - peak);
            // Each overtone is weaker than the one below it by the factor "buzz".
            double voice = Math.Sin(angle) / (1 - 2 * buzz * Math.Cos(angle) + buzz * buzz) * Math.Sqrt(1 - buzz * buzz);
            double pulse = flutter == 0 ? 1 : Math.Pow(Math.Sin(Math.PI * flutter * i / Dsp.SampleRate), 4);
            float sound = (float)((voice * (1 - breath) + Noise() * breath) * Math.Sin(envelope * Math.PI / 2) * pulse);
            if (bands.Length == 0) x[i] = sound;
            foreach (var band in bands) x[i] += band.Next(sound);
        }
        return Dsp.Fade(x, 0.002, 0.005);
    }

    /// <summary>Places a sound at some distance, with its echo among the trees.</summary>
    static float[] Far(float[] x)
    {
        float[] far = Dsp.Reverb(x, 0.5);
        for (int i = 0; i < far.Length; i++) far[i] = 0.5f * far[i] + (i < x.Length ? x[i] : 0);
        return far;
    }

    /// <summary>A small bird: repeats a figure of up to four notes, each with its own bend, at its own pace.</summary>
    float[] Bird()
    {
        double pitch = Between(4800, 6800), noteLength = Between(0.1, 0.17), at = 0;
        double[][] figure = [.. Enumerable.Range(0, random.Next(1, 5)).Select(_ =>
            new[] { pitch * Between(0.6, 1.7), pitch * Between(0.8, 1.2), pitch * Between(0.6, 1.7) })];
        int notes = (int)(Between(0.5, 1.3) / noteLength);
        float[] x = new float[Dsp.Samples(noteLength * notes * 1.2)];
        for (int i = 0; i < notes; i++)
        {
            Dsp.Mix(x, Call(noteLength * Between(0.45, 0.55), figure[i % figure.Length], []), at, (float)Between(0.35, 0.6));
            at += noteLength * Between(0.9, 1.15);
        }
        return x;
    }

    /// <summary>A frog that croaks two or three times: sixty pulses per second in a wet throat.</summary>
    float[] Frog()
    {
        double size = Between(0.8, 1), length = Between(0.12, 0.2);
        int croakCount = random.Next(2, 4);
        float[] x = new float[Dsp.Samples(croakCount * (length + 0.08))];
        for (int i = 0; i < croakCount; i++)
        {
            float[] croak = Call(length, [900 / size, 1050 / size], [1000 / size, 2100 / size], buzz: 0.7, breath: 0.05, rough: 0.1, flutter: 60);
            Dsp.Mix(x, croak, i * (length + 0.08), 0.8f);
        }
        return x;
    }
}
