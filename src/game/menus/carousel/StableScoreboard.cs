using System.Globalization;
using VelMora.Extensions;
using Vorel.Achievements;
using Vorel.Core;
using Vorel.Localization.Services;
using Vorel.Types.Coroutines;
using Vorel.UI.Components.Text;

namespace Velmora;

/// <summary>A horse's best score, on a plate below its name. Counts up after a new record.</summary>
public class StableScoreboard : Component
{
    public const float SCORE_UPDATE_TIME = 1;
    public const string LOCALIZATION_KEY_CHARACTER_NAME = "{0}_NAME";

    [Stored] public BoundedText m_ScoreText = null!;
    [Stored] public BoundedText? m_NameText;                                                // if null, the name takes the place of a missing score
    [Stored] public Node? m_ScorePlate;
    eCharacterId m_CharacterId = eCharacterId.LILY;
    Action? m_OnPayoffComplete;
    bool m_UpdatingHighScore;
    float m_StartScore, m_CurrentHighScore;
    int m_TargetHighScore, shownScore = -1;

    public void Initialize(eCharacterId characterId)
    {
        m_CharacterId = characterId;
        var achievements = CustomAchievementManager.Instance;
        int best = achievements.GetHighScore(characterId);
        bool hasScore = !StoreExtensions.IsItemLocked(characterId) && achievements.GetNbRewardsEarned(characterId) > 0 && best > 0;
        m_ScorePlate?.Active = hasScore;
        if (hasScore) Show(PendingMoments.GetStartValue(eMoment.Record, characterId, best));
        if ((m_NameText ?? (hasScore ? null : m_ScoreText)) is { } nameText && CoreServices.Get<ILocalizationService>() is { } texts
            && texts.GetText(string.Format(LOCALIZATION_KEY_CHARACTER_NAME, characterId.Value)) is { } name)
            nameText.UpdateText(name);
    }

    void Show(int score)
    {
        if (score == shownScore) return;
        shownScore = score;
        m_ScoreText.UpdateText(score.ToString(CultureInfo.InvariantCulture));
    }

    public void Refresh(string characterId) => Show(CustomAchievementManager.Instance.GetHighScore(characterId));

    public void StartPayoff(Action? onPayoffComplete)
    {
        m_TargetHighScore = CustomAchievementManager.Instance.GetHighScore(m_CharacterId);
        m_StartScore = m_CurrentHighScore = PendingMoments.GetStartValue(eMoment.Record, m_CharacterId, m_TargetHighScore);
        if (shownScore < 0 || m_TargetHighScore <= m_StartScore)                           // nothing to count: done at once
        {
            onPayoffComplete?.Invoke();
            return;
        }
        m_OnPayoffComplete = onPayoffComplete;
        m_UpdatingHighScore = true;
    }

    protected override void OnFrame()
    {
        if (!m_UpdatingHighScore) return;
        m_CurrentHighScore = MathF.Min(m_TargetHighScore, m_CurrentHighScore + (m_TargetHighScore - m_StartScore) * Time.Delta / SCORE_UPDATE_TIME);
        Show((int)m_CurrentHighScore);
        if (m_CurrentHighScore < m_TargetHighScore) return;
        m_UpdatingHighScore = false;
        Pending.Take(ref m_OnPayoffComplete)?.Invoke();
    }
}

/// <summary>A character that fades into the next one.</summary>
public class ScoreboardFontCharacter : Component
{
    public const float TIME_FOR_FADE = 1;

    [Stored] public WorldText m_TextMesh1 = null!, m_TextMesh2 = null!;
    static Material? m_SharedMaterial;
    string m_TextToSet = "";
    Action? m_OnPayoffComplete;

    static ScoreboardFontCharacter() => Statics.OnReset(() => m_SharedMaterial = null);

    public float MeshWidth => m_TextMesh1.Bounds.Size.X;

    protected override void OnCreated() => m_TextMesh2.Node.Active = false;

    public void SetCharacter(string text, bool immediate, Action? onComplete)
    {
        if (immediate)
        {
            m_TextMesh1.Text = text;
            onComplete?.Invoke();
            return;
        }
        m_SharedMaterial ??= m_TextMesh1.SharedMaterial;
        (m_TextToSet, m_OnPayoffComplete) = (text, onComplete);
        m_TextMesh2.Node.Active = true;
        m_TextMesh2.Text = text;
        FadeExtensions.SetRendererAlpha(m_TextMesh2, 0, false);
        this.StartStoppableCoroutine(FadeExtensions.FadeRenderer(m_TextMesh1, 0, TIME_FOR_FADE, OnFadeDone));
        this.StartStoppableCoroutine(FadeExtensions.FadeRenderer(m_TextMesh2, 1, TIME_FOR_FADE, OnFadeDone));
    }

    void OnFadeDone()
    {
        m_TextMesh2.Node.Active = false;
        m_TextMesh1.Text = m_TextToSet;
        (m_TextMesh1.SharedMaterial, m_TextMesh2.SharedMaterial) = (m_SharedMaterial, m_SharedMaterial);
        Pending.Take(ref m_OnPayoffComplete)?.Invoke();
    }
}
