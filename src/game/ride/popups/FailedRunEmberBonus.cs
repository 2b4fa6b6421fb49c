using System.Globalization;
using VelMora.Extensions;
using Vorel.Sprites;
using Vorel.Utilities;

namespace Velmora;

/// <summary>Shows the embers of the ride, such as "+ 30", for a while and then pours them into the counter.</summary>
public class FailedRunEmberBonus : Component
{
    const float PLUS_DELAY = 0.25f, NUMBER_DELAY = 0.5f, EMBER_SCALE_UP_TIME = 0.75f, EMBER_SHOW_TIME = 2.5f, FADE_TIME = 0.5f;

    [Stored] public VorelSprite m_EmberSprite = null!;
    [Stored] public WorldText m_PlusText = null!, m_NumberText = null!;

    readonly Timer m_Timer = new();
    Action<int>? m_OnEmbersRewarded;
    Action? m_OnComplete;
    bool m_IsDepleting;
    float m_CurrentEmberCount;
    int m_StartEmberCount, shownNumber = -1;

    public void Initialize(int emberCount)
    {
        m_CurrentEmberCount = m_StartEmberCount = emberCount;
        ShowNumber(emberCount);
        m_EmberSprite.Color = m_EmberSprite.Color with { A = 0 };
        m_EmberSprite.Node.LocalScale = Vector3.Zero;
        m_PlusText.Color = m_PlusText.Color with { A = 0 };
        m_NumberText.Color = m_NumberText.Color with { A = 0 };
    }

    void ShowNumber(int number)
    {
        if (number == shownNumber) return;
        shownNumber = number;
        m_NumberText.Text = number.ToString(CultureInfo.InvariantCulture);
    }

    /// <summary>Shows nothing if there are no embers.</summary>
    public void IntroSequence(Action<int>? onEmbersRewarded, Action? onComplete)
    {
        if (m_StartEmberCount <= 0)
        {
            onComplete?.Invoke();
            return;
        }
        (m_OnEmbersRewarded, m_OnComplete) = (onEmbersRewarded, onComplete);
        Fade(1, PLUS_DELAY, NUMBER_DELAY);
        Tween.Scale(m_EmberSprite.Node, Vector3.One, EMBER_SCALE_UP_TIME).With(Ease.OutBack);
        m_Timer.OnDone = OnCollectedEmbersShown;
        m_Timer.Start(EMBER_SHOW_TIME);
    }

    void Fade(float alpha, float plusDelay, float numberDelay)
    {
        Run(FadeExtensions.FadeVorelSprite(m_EmberSprite, FADE_TIME, alpha));
        Run(FadeExtensions.FadeTextMesh(m_PlusText, plusDelay, alpha, FADE_TIME));
        Run(FadeExtensions.FadeTextMesh(m_NumberText, numberDelay, alpha, FADE_TIME));
    }

    void OnCollectedEmbersShown()
    {
        m_IsDepleting = true;
        m_OnEmbersRewarded?.Invoke(m_StartEmberCount);
    }

    [Pausable] protected override void OnFrame()
    {
        if (m_IsDepleting) Deplete();
        m_Timer.Update();
    }

    void Deplete()
    {
        m_CurrentEmberCount = MathF.Max(0, m_CurrentEmberCount - Time.Delta / FailedRunPopupView.EMBER_REWARD_TIME * m_StartEmberCount);
        ShowNumber((int)m_CurrentEmberCount);
        if (m_CurrentEmberCount > 0) return;
        m_IsDepleting = false;
        FadeOutBonus();
    }

    void FadeOutBonus()
    {
        Fade(0, 0, 0);
        m_OnComplete?.Invoke();
    }

    protected override void OnDestroyed() => Tween.KillAll(m_EmberSprite.Node);
}
