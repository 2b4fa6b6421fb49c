namespace SoundKit;

// Sounds of air and water.
sealed partial class Effects
{
    /// <summary>
    /// Wind strength over time, about -1 to 1: gusts of every length, the shortest "pace" times per second. No single one stands
    /// out, or it would be noticed when it returns. Each fits the sound a whole number of times, so the result loops.
    /// </summary>
    Func<int, double> Gusts(double pace)
    {
        const int step = 64;
        double[] level = new double[Dsp.Samples(seconds) / step];
        for (int cycles = 1; cycles <= Math.Max(2, pace * seconds); cycles++)
        {
            double phase = Between(0, 2 * Math.PI);
            for (int i = 0; i < level.Length; i++) level[i] += Math.Pow(cycles / seconds + 0.5, -0.7) * Math.Sin(2 * Math.PI * cycles * i / level.Length + phase);
        }
        double range = Math.Sqrt(level.Average(v => v * v)) * 2;
        return i => level[i / step % level.Length] / range;
    }

    /// <summary>Next sample of random specks, so many per second and most of them tiny: drops, leaves, grains of sand.</summary>
    float Speck(double rate) => random.NextDouble() < rate / Dsp.SampleRate ? (random.Next(2) - 0.5f) / (0.05f + random.NextSingle()) : 0;

    /// <summary>Envelope of an endless sound: rises before the loop, stays level in it and decays after it.</summary>
    double Envelope(double progress) => isStart ? Math.Sin(Math.PI / 2 * progress) : isLoop ? 1 : Math.Cos(Math.PI / 2 * Math.Min(1, progress));

    /// <summary>Wind outdoors: a dark breath, a hollow whistle that wanders above it, and the leaves (or sand: many grains) that it stirs.</summary>
    float[] Breeze()
    {
        double surplus = isLoop ? 0.5 : 0, pitch = Number("pitch", 220), gust = Number("gust", 0.5), whistle = Number("whistle", 0.15),
            leaves = Number("leaves", 0) * 0.01, grains = Number("grains", 500);
        var gusts = Gusts(Number("pace", 5));
        int length = Dsp.Samples(seconds);
        float[] x = new float[length + Dsp.Samples(surplus)];
        Biquad breath = Biquad.LowPass(pitch), dark = Biquad.LowPass(pitch), hollow = Biquad.BandPass(pitch), deep = Biquad.HighPass(120), dry = Biquad.BandPass(4500, 0.4);
        for (int i = 0; i < x.Length; i++)
        {
            double force = gusts(i);
            if (i % 64 == 0)
            {
                var filter = Biquad.LowPass(pitch * Math.Pow(2, gust * force * 0.5), 0.55);
                breath.Tune(filter);
                dark.Tune(filter);
                hollow.Tune(Biquad.BandPass(pitch * 5.7 * Math.Pow(2, gust * force * 0.8), 2));
            }
            float noise = Noise();
            double air = deep.Next(dark.Next(breath.Next(noise))) + whistle * hollow.Next(noise) + leaves * dry.Next(Speck(grains * Math.Exp(2 * force)));
            x[i] = (float)(4 * air * Math.Exp(gust * force) * Envelope((double)i / length));
        }
        return isLoop ? Dsp.Loop(x, surplus) : x;
    }

    /// <summary>Rain: drops on leaves and on the ground, sometimes more and sometimes fewer, and single ones that fall close by.</summary>
    float[] Rain()
    {
        double surplus = isLoop ? 0.5 : 0, rate = Number("rate", 3000);
        var shower = Gusts(2);
        float[] x = new float[Dsp.Samples(seconds + surplus)];
        Biquad leaves = Biquad.BandPass(2500, 0.5), ground = Biquad.BandPass(625, 0.5), soft = Biquad.LowPass(4000, 0.5);
        for (int i = 0; i < x.Length; i++)
        {
            float drops = Speck(rate * Math.Exp(0.3 * shower(i))) + 0.6f * Noise();
            x[i] = soft.Next(0.5f * leaves.Next(drops) + 0.25f * ground.Next(drops));
        }
        if (isLoop) x = Dsp.Loop(x, surplus);
        for (double t = 0; t < seconds; t += Between(0.02, 0.18))
            Overlay(x, Pop(Between(1200, 2600), Between(1, 1.5), Between(0.003, 0.012)), t, (float)(0.15 * Math.Pow(random.NextDouble(), 2)));
        return x;
    }

    /// <summary>Distant thunder: it rolls, each echo darker than the last. It swells and never cracks, so that nobody is frightened.</summary>
    float[] Thunder()
    {
        float[] x = Empty();
        double length = seconds - Number("at", 0), pitch = Number("pitch", 200), attack = isLoop ? 1 : 0.04;
        for (int roll = 0; roll < Number("rolls", 6); roll++)
        {
            double at = roll == 0 ? 0 : Between(0.05, isLoop ? 1 : 0.5) * length, ring = Between(0.15, 0.5) * length;
            float[] echo = new float[Dsp.Samples(isLoop ? length : length - at)];
            Biquad first = Biquad.LowPass(pitch), second = Biquad.LowPass(pitch), high = Biquad.HighPass(50);
            for (int i = 0; i < echo.Length; i++)
            {
                double t = (double)i / Dsp.SampleRate, decay = Math.Exp(-t / ring);
                if (i % 64 == 0)
                {
                    var filter = Biquad.LowPass(pitch * (1 + 4 * decay * decay / (1 + roll)), 0.6);
                    first.Tune(filter);
                    second.Tune(filter);
                }
                echo[i] = (float)(high.Next(second.Next(first.Next(Noise()))) * decay * (1 - Math.Exp(-t / attack)));
            }
            Overlay(x, Dsp.Fade(echo, 0, 0.3), at, (float)(roll == 0 ? 4 : Between(1.5, 4)));
        }
        return x;
    }

    /// <summary>A foot in a puddle: the water it pushes away, the spray, and the drops that fall back.</summary>
    float[] Splash()
    {
        float[] x = Empty();
        Biquad water = Biquad.BandPass(500, 0.6), spray = Biquad.BandPass(2300, 1.9);
        for (int i = 0; i < x.Length; i++)
        {
            double t = (double)i / Dsp.SampleRate, push = 1 - Math.Exp(-t / 0.05), decay = Math.Exp(-t / 0.3);
            x[i] = 3 * (float)(push * (decay * water.Next(Noise()) + Math.Exp(-t / 0.5) * spray.Next(Speck(3000 * decay))));
        }
        for (int drop = 0; drop < 50; drop++)
        {
            double at = 0.8 * seconds * Math.Pow(random.NextDouble(), 1.5);
            Overlay(x, Pop(Between(250, 1200), Between(1.2, 2), Between(0.006, 0.025)), at, (float)(Between(0.15, 0.8) * (1 - at / seconds)));
        }
        return x;
    }

    /// <summary>Big soft wings that push the air with every beat; the air's pitch rises and falls.</summary>
    float[] Wings()
    {
        float[] x = Empty();
        int beats = Math.Max(1, (int)(seconds * 2));
        for (int beat = 0; beat < beats; beat++)
        {
            double pitch = 350 * Between(0.9, 1.1);
            float[] push = new float[Dsp.Samples(seconds / beats * Between(0.8, 1))];
            Biquad air = Biquad.BandPass(pitch), soft = Biquad.LowPass(pitch * 2), feathers = Biquad.BandPass(pitch);
            for (int i = 0; i < push.Length; i++)
            {
                double envelope = Math.Pow(Math.Sin(Math.PI * Math.Pow((double)i / push.Length, 0.7)), 2);
                if (i % 64 == 0)
                {
                    air.Tune(Biquad.BandPass(pitch * (1 + envelope), 0.8));
                    feathers.Tune(Biquad.BandPass(pitch * 6 * (1 + envelope), 0.6));
                }
                float noise = Noise();
                push[i] = (float)(envelope * (soft.Next(air.Next(noise)) + 0.1 * envelope * feathers.Next(noise)));
            }
            Overlay(x, push, beat * seconds / beats, (float)Between(3, 4));
        }
        return x;
    }

    /// <summary>Something deep and distant: thunder, rolling stones, a big landing. Kept soft for small children.</summary>
    float[] Rumble()
    {
        float[] x = Empty();
        Biquad low = Biquad.LowPass(Number("pitch", 140)), high = Biquad.HighPass(45);
        double start = Number("at", 0), length = Number("until", seconds) - start, level = 0;
        for (int i = Dsp.Samples(start); i < x.Length; i++)
        {
            double t = ((double)i / Dsp.SampleRate - start) / length;
            if (i % 3000 == 0) level = Between(0.5, 1);
            double shape = isLoop ? 1 : Math.Min(1, t / 0.04) * Math.Exp(-3.5 * t);
            x[i] = high.Next(low.Next(Noise())) * (float)(shape * (0.6 + 0.4 * level)) * 4;
        }
        return x;
    }
}
