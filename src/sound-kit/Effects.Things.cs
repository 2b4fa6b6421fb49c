namespace SoundKit;

// Sounds of things that are touched, eaten, burnt or run over.
sealed partial class Effects
{
    /// <summary>A short burst of noise around one pitch: leaves, crumbs, sparks, grains of sand.</summary>
    float[] Grain(double hertz, double length)
    {
        var band = Biquad.BandPass(hertz, 1.2);
        float[] x = new float[Dsp.Samples(length * 4)];
        for (int i = 0; i < x.Length; i++) x[i] = band.Next(Noise()) * MathF.Exp(-i / (float)(length * Dsp.SampleRate));
        return Dsp.Fade(x, 0.0005, 0.002);
    }

    /// <summary>A body that is hit: a low tone and a puff of noise.</summary>
    float[] Thud(double hertz, double ring, double puff, double bright)
    {
        float[] x = Pop(hertz * 1.6, 0.6, ring);
        Dsp.Mix(x, Grain(bright, ring * 0.5), 0, (float)puff);
        return x;
    }

    /// <summary>One knock on wood, on stone, or on something soft.</summary>
    float[] Knock(double hertz, double ring) => Text("of", "") switch
    {
        "wood" => Hit(ring, (hertz, 4, 8), (hertz * 1.7, 4, 14)),
        "stone" => Hit(ring, (hertz, 3, 10), (hertz * 3.6, 3, 7), (hertz * 4.4, 3, 5)),
        "" => Thud(hertz, ring, Number("puff", 1.5), Number("bright", 1400)),
        var other => throw new FormatException($"unknown material \"{other}\""),
    };

    float[] Knocks()
    {
        float[] x = Empty();
        double loose = Number("loose", 0);
        for (int i = 0; i < Number("count", 1); i++)
            Overlay(x, Knock(Number("pitch", 180) * Between(0.94, 1.06), Number("ring", 0.05)),
                (i + (loose > 0 ? Between(0, loose) : 0)) * Number("step", 0.1), (float)Math.Pow(Number("less", 0.8), i));
        return x;
    }

    /// <summary>Noise between two pitches.</summary>
    float[] Hiss(double low, double high, double length)
    {
        Biquad above = Biquad.HighPass(low), below = Biquad.LowPass(high);
        float[] x = new float[Dsp.Samples(length)];
        for (int i = 0; i < x.Length; i++) x[i] = above.Next(below.Next(Noise()));
        return x;
    }

    /// <summary>Something small that breaks: noise that decays within a few milliseconds.</summary>
    float[] Snap(double bright, double length)
    {
        float[] x = Hiss(170, bright, length * 7);
        for (int i = 0; i < x.Length; i++) x[i] *= MathF.Exp(-i / (float)(length * Dsp.SampleRate));
        return x;
    }

    /// <summary>Random level for one of many small sounds: from full down to this many decibels below.</summary>
    float RandomGain(double decibels) => Dsp.Gain(-decibels * random.NextDouble());

    /// <summary>Small things that touch wood: a short dry tone and the contact itself.</summary>
    float[] Taps()
    {
        float[] x = Empty();
        for (int i = 0; i < Number("count", 1); i++)
        {
            float[] tap = Strike("wood", Number("pitch", 400) * Between(0.94, 1.06), 0.08);
            Dsp.Mix(tap, Snap(2500, 0.003), 0, 2);
            Overlay(x, tap, i * Number("step", 0.1), (float)Math.Pow(0.7, i));
        }
        return x;
    }

    /// <summary>
    /// A horse that munches: every bite breaks some fibers between its teeth, with faint stray ones in between, over a quiet breath.
    /// Each fiber rings briefly in a little wet hollow of its own.
    /// </summary>
    float[] Munch()
    {
        double pitch = Number("pitch", 2200), step = Number("step", 0.42);
        float[] Fiber()
        {
            double hertz = pitch * Math.Pow(3.5, Between(-1, 1)), ring = 0.0019 * Between(0.6, 1.5), phase = Between(0, 1);
            float[] y = new float[Dsp.Samples(ring * 7)];
            for (int i = 0; i < y.Length; i++)
            {
                double t = (double)i / Dsp.SampleRate;
                y[i] = (float)(Math.Cos(2 * Math.PI * (hertz * t + phase)) * Math.Exp(-t / ring) + 1.5 * Noise() * Math.Exp(-t * 4 / ring));
            }
            return y;
        }
        float[] x = Dsp.Scale(Biquad.BandPass(280, 0.7).Run(Hiss(20, 20000, seconds)), 0.055f);
        for (double bite = 0.02; bite < seconds; bite += step * Between(0.9, 1.1))
            for (int i = 0; i < Number("fibres", 20); i++) Overlay(x, Fiber(), bite + Between(0, 0.12), RandomGain(19));
        for (double t = 0; t < seconds; t += Between(0, 0.033)) Overlay(x, Fiber(), t, RandomGain(28) * 0.1f);
        for (int i = 0; i < x.Length; i++) x[i] = MathF.Tanh(x[i] * 2);      // softens the hardest bites
        return x;
    }

    /// <summary>A brush moving to and fro on a horse's coat: bristles hiss, and the wooden back resonates. The way back is a little darker.</summary>
    float[] Brush()
    {
        float[] x = Empty();
        int strokes = (int)Number("strokes", 4);
        for (int s = 0; s < strokes; s++)
        {
            double pitch = Number("pitch", 3300) * (s % 2 == 0 ? 1 : 0.9), step = seconds / strokes;
            float[] noise = Hiss(20, 20000, step * 0.96), y = Biquad.HighPass(pitch / 1.7).Run(Biquad.LowPass(pitch * 1.7).Run(noise));
            foreach (double ratio in new[] { 0.18, 0.38, 0.52, 0.78 }) Dsp.Mix(y, Biquad.BandPass(pitch * ratio, 13).Run(noise), 0, 0.42f);
            for (int i = 0; i < y.Length; i++) y[i] *= (float)Math.Pow(Math.Sin(Math.PI * Math.Pow((double)i / y.Length, 0.62)), 1.2);
            Overlay(x, y, s * step, s % 2 == 0 ? 1 : 0.87f);
        }
        return x;
    }

    /// <summary>Foliage that someone brushes past: leaves slide along each other, and some flick back.</summary>
    float[] Leaves()
    {
        float[] x = Empty();
        double length = Number("until", seconds) - Number("at", 0), peak = Number("peak", 0.5);
        void AddLeaves(double rate, double low, double high, double duration)
        {
            for (int n = 0; n < rate * length; n++)
            {
                double t = random.NextDouble(), envelope = isLoop ? 1 : Math.Sin(Math.PI / 2 * (t < peak ? t / peak : (1 - t) / (1 - peak))),
                    size = Between(0.6, 1.5);
                float[] y = Hiss(low / size, high / size, duration * size);
                for (int i = 0; i < y.Length; i++) y[i] *= MathF.Pow(MathF.Sin(MathF.PI * i / y.Length), 2);
                Overlay(x, y, t * (length - duration), (float)Math.Sqrt(envelope) * RandomGain(6));
            }
        }
        AddLeaves(370, 2800, 7800, 0.07);
        AddLeaves(80, 850, 8500, 0.007);
        return x;
    }

    /// <summary>A small warm fire: random sparks, most of them faint, over softly breathing flames.</summary>
    float[] Fire()
    {
        double surplus = isLoop ? 0.5 : 0, length = Number("until", seconds) - Number("at", 0), level = 1, targetLevel = 1;
        float Intensity(double t) => (float)(isLoop ? 1 : isStart ? Math.Sin(Math.PI / 2 * t) : Math.Sin(Math.PI * Math.Pow(t, 0.6)));
        float[] flames = Hiss(60, 200, length + surplus), air = Biquad.BandPass(700, 0.5).Run(Hiss(20, 20000, length + surplus));
        for (int i = 0; i < flames.Length; i++)
        {
            if (i % 2880 == 0) targetLevel = Between(0.7, 1);
            level += (targetLevel - level) / 960;
            flames[i] = (flames[i] * 0.6f + air[i] * 0.15f) * (float)level * Intensity(Math.Min(1, (double)i / Dsp.Samples(length)));
        }
        float[] x = Empty();
        Overlay(x, isLoop ? Dsp.Loop(flames, surplus) : flames, 0);
        for (int n = 0; n < Number("rate", 14) * length; n++)
        {
            double t = random.NextDouble();
            Overlay(x, Snap(9700 * Between(0.4, 1.6), 0.0008 * Between(0.5, 2)), t * length, 5.3f * Intensity(t) * RandomGain(33));
        }
        for (int i = 0; i < x.Length; i++) x[i] = MathF.Tanh(x[i]);      // no spark may be startling
        return x;
    }

    /// <summary>A hard object that is struck: a burst of noise that briefly excites its own pitches.</summary>
    float[] Hit(double burst, params (double Hertz, double Q, double Level)[] pitches)
    {
        float[] x = new float[Dsp.Samples(0.1 + burst * 4)];
        Biquad[] bands = [.. pitches.Select(p => Biquad.BandPass(p.Hertz, p.Q))];
        for (int i = 0; i < x.Length; i++)
        {
            double t = (double)i / Dsp.SampleRate;
            float noise = Noise() * (float)(Math.Exp(-t / burst) * Math.Min(1, t / 0.002));
            for (int k = 0; k < bands.Length; k++) x[i] += bands[k].Next(noise) * (float)pitches[k].Level;
        }
        return Dsp.Fade(x, 0, 0.05);
    }

    /// <summary>
    /// Hooves on five grounds. A hoof is a hollow of horn that knocks, and whatever lies on the ground flies up around it.
    /// A gallop has four beats and a moment in the air; one stride lasts one beat of the ride music.
    /// </summary>
    float[] Hooves()
    {
        // For each ground: pitch of the knock, then the crumbs that fly up: their number, pitch, length and strength, and how late they fall.
        // They must fall after the hoof: crumbs that fall together with it make the horse sound like a drum.
        var (hornPitch, crumbCount, crumbPitch, crumbLength, crumbGain, crumbDelay) = Text("ground", "earth") switch
        {
            "earth" => (880.0, 50, 750.0, 0.0012, 1.3, 0.1), "grass" => (850.0, 35, 2000.0, 0.013, 0.4, 0.16), "snow" => (880.0, 40, 1200.0, 0.004, 1.2, 0.15),
            "sand" => (820.0, 120, 5000.0, 0.0018, 0.5, 0.19), "leaves" => (870.0, 20, 3700.0, 0.0065, 1.1, 0.14),
            var other => throw new FormatException($"unknown ground \"{other}\""),
        };
        (double At, double Force)[] beats = Text("gait", "gallop") switch
        {
            "gallop" => [.. Enumerable.Range(0, (int)Math.Round(seconds / 0.525)).SelectMany(s =>
                new[] { (s * 0.525, 0.7), (s * 0.525 + 0.115, 0.85), (s * 0.525 + 0.18, 0.8), (s * 0.525 + 0.3, 1.0) })],
            "walk" => [(0, 0.7), (0.08, 0.25), (0.3, 0.7), (0.38, 0.25)],
            "jump" => [(0.1, 0.6), (0.21, 0.8)],
            "land" => [(0, 1), (0.089, 0.8), (0.198, 0.8), (0.416, 0.8)],
            var other => throw new FormatException($"unknown gait \"{other}\""),
        };
        // At a walk, hooves are set down gently: they touch longer, click less, and throw up less.
        // A jump pushes off: the ground flies, but nothing knocks, as two knocks alone would sound like two shots.
        // At speed the horn rings louder, or the ride music would drown the horse.
        var (contact, energy, knock, hornLevel) = Text("gait", "gallop") switch
        {
            "walk" => (0.017, 0.3, 1, 17), "jump" => (0.01, 1, 0.05, 17), _ => (0.01, 1.0, 1.0, 24.0),
        };
        float[] x = Empty();
        foreach (var (at, force) in beats)
        {
            double tone = Between(0.92, 1.08);
            Overlay(x, Hit(contact, (200 * tone, 2, 13), (hornPitch * tone, 5.5, hornLevel), (2700 * tone, 4.5, 1.1 * energy)), at, (float)(force * knock));
            for (int i = 0; i < crumbCount; i++)
            {
                double delay = -crumbDelay * Math.Log(Between(0.03, 1));
                Overlay(x, Grain(crumbPitch * Between(0.7, 1.6), crumbLength * Between(0.5, 1.5)), at + delay,
                    (float)(force * energy * crumbGain * Math.Exp(-6 * delay)));
            }
        }
        return x;
    }

    /// <summary>Something heavy that slides over the ground: uneven rubbing, and the pebbles it pushes along.</summary>
    float[] Scrape()
    {
        double surplus = isLoop ? 0.2 : 0;
        var pressure = Gusts(15);
        int length = Dsp.Samples(seconds);
        float[] x = new float[length + Dsp.Samples(surplus)];
        Biquad earth = Biquad.BandPass(1400, 3), pebbles = Biquad.BandPass(3500, 2);
        for (int i = 0; i < x.Length; i++)
        {
            double force = Math.Exp(1.2 * pressure(i));
            x[i] = (float)((earth.Next(Noise()) + 0.1 * pebbles.Next(Speck(800 * force))) * force * Envelope((double)i / length));
        }
        return isLoop ? Dsp.Loop(x, surplus) : x;
    }
}
