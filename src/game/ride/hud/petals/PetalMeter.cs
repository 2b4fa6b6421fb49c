using System.Collections;
using System.Globalization;
using Vorel.Sprites;

namespace Velmora;

/// <summary>The petal meter: a ring that fills, a flower that opens step by step, and the count.</summary>
public class PetalMeter : Component, IRideIntroMeter
{
    [Record]
    public struct sFlowerRatio
    {
        [Stored] public float Ratio;
        [Stored] public VorelSprite? PreviousSprite, Sprite;
    }

    const string CUTOFF_PROPERTY = "_Cutoff", NUMBER_FORMAT = "{0}k";
    const int MAX_NUMBER = 10000;
    const float FadeTime = 1;

    [Stored] public RideIntroUI? m_RideIntroUI;
    [Stored] public Renderer? m_CircleFill;
    [Stored] public sFlowerRatio[] m_FlowerRatios = [];                   // in increasing order
    [Stored] public WorldText? m_PetalText;

    float m_Ratio;
    int m_CurrentIndex;

    public void Initialize(int petalCount, int petalGoal, float petalMultiplier)
    {
        SetFill(petalCount, petalGoal);
        for (int i = 0; i < m_FlowerRatios.Length; i++)
        {
            bool isReached = m_Ratio >= m_FlowerRatios[i].Ratio;
            if (isReached) m_CurrentIndex = i;
            VorelSprite? hidden = isReached ? m_FlowerRatios[i].PreviousSprite : m_FlowerRatios[i].Sprite;
            if (hidden != null) hidden.Node.Active = false;
        }
        ShowCount(petalCount);
        m_RideIntroUI?.Initialize(petalMultiplier);
    }

    public void UpdateMeter(int petalCount, int petalGoal)
    {
        SetFill(petalCount, petalGoal);
        for (int i = m_FlowerRatios.Length - 1; i >= 0; i--)
        {
            if (m_FlowerRatios[i].Ratio >= m_Ratio) continue;
            if (i != m_CurrentIndex)
            {
                m_CurrentIndex = i;
                Run(FadeVisuals(FadeTime, m_FlowerRatios[i].PreviousSprite, m_FlowerRatios[i].Sprite));
            }
            break;
        }
        ShowCount(petalCount);
    }

    // Without a goal the ring is full.
    void SetFill(int petalCount, int petalGoal)
    {
        m_Ratio = petalGoal > 0 ? (float)petalCount / petalGoal : 1;
        if (m_CircleFill != null) m_CircleFill.Material.Set(CUTOFF_PROPERTY, m_Ratio);
    }

    IEnumerator FadeVisuals(float time, VorelSprite? outSprite, VorelSprite? inSprite)
    {
        if (outSprite == null || inSprite == null) yield break;
        inSprite.Node.Active = true;
        for (float t = 0; time > 0 && t < 1; t += Time.Delta / time)
        {
            outSprite.Color = outSprite.Color with { A = (1 - t) * Opacity };
            inSprite.Color = inSprite.Color with { A = t * Opacity };
            yield return null;
        }
        outSprite.Color = outSprite.Color with { A = 0 };
        inSprite.Color = inSprite.Color with { A = Opacity };
        outSprite.Node.Active = false;
    }

    // A lesson may dim the whole meter while the flower opens.
    float Opacity => m_CircleFill == null ? 1 : m_CircleFill.Material.Tint.A;

    void ShowCount(int count) => m_PetalText?.Text = GetFormattedPetalCount(count);

    internal static string GetFormattedPetalCount(int count) => count < MAX_NUMBER ? count.ToString(CultureInfo.InvariantCulture)
        : string.Format(NUMBER_FORMAT, (count / 1000f).ToString("0.00", CultureInfo.InvariantCulture));

    public void Show() => m_RideIntroUI?.Show(null);
    public void Hide() => m_RideIntroUI?.Hide();
    public void RideIntro() => m_RideIntroUI?.RideIntro(null);
    public void EndRideIntro() => m_RideIntroUI?.EndRideIntro();
}
