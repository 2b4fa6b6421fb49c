// Moments that are still to be shown here: a flower, a record, a medal that turns to gold.
using System.Collections;
using Vorel.Achievements;
using Vorel.Audio;
using Vorel.Flow;
using Vorel.Sprites;

namespace Velmora;

public partial class StableAssetController
{
    public const string GOLD_MEDAL_SPRITE_NAME = "MedallionGold";
    public const float MEDAL_DEPTH_ON_SPIN = -50;
    const float LoopSpeed = 1000, FlipTime = 1, FlipAngle = 1460, GoldAngle = 270;

    [Stored] public VorelSprite? m_Medal;
    [Stored] public Particles? m_EndlessModeParticles;
    [Stored] public Sound? m_EndlessUnlockedJingle, m_EndlessCoinFlip;
    Action? m_OnHighScoreStartUpadting, m_OnEndlessModeUnlocked, onMedalShown;
    Vector3 m_OriginalMedalPosition;
    string originalMedalSprite = "";
    bool m_SpriteSwitched, isFlipped, isExplained;
    Coroutine? presentation;

    /// <summary>Shows the gold medal of a horse that has won its last flower, unless the flip to gold is still to be shown.</summary>
    public void CheckIfEndlessMode(eCharacterId character)
    {
        if (CustomAchievementManager.Instance.AreAllAchievementsEarned(character) && !PendingMoments.Contains(eMoment.Medal, character)) SwitchMedalSprite();
    }

    public void SwitchMedalSprite()
    {
        if (m_Medal is { AtlasData: { } atlas } && atlas.Sprites.Contains(GOLD_MEDAL_SPRITE_NAME)) m_Medal.SwitchSprite(GOLD_MEDAL_SPRITE_NAME);
    }

    public void UpdateHighScore() => StartPayoffSequence();

    /// <summary>Shows all pending moments of this stable, one after the other.</summary>
    public void StartPayoffSequence()
    {
        m_OnHighScoreStartUpadting?.Invoke();
        if (presentation is not { IsOver: false }) presentation = Run(ShowPendingMoments());
    }

    IEnumerator ShowPendingMoments()
    {
        foreach (var moment in PendingMoments.StableMoments)
            yield return Show(moment, moment switch
            {
                eMoment.Flower => OpenFlower,
                eMoment.Record => m_Scoreboard is { } board ? board.StartPayoff : null,
                eMoment.Medal => UnlockEndlessMode,
                _ => throw new NotSupportedException($"No stable can show {moment}"),
            });
        if (PayoffController.IsInPayoff) PayoffController.ResumePayoff();
    }

    static MainMenuView? CurrentMenu => FlowManager.Current?.CurrentView as MainMenuView;

    IEnumerator Show(eMoment moment, Action<Action>? show)
    {
        while (CurrentMenu == null) yield return null;
        yield return CurrentMenu.m_ScrollItemController.Show(moment, m_CharacterId, show);
    }

    void OpenFlower(Action onDone)
    {
        if (m_Vine == null)
        {
            onDone();
            return;
        }
        m_Vine.Initialize(m_CharacterId);
        m_Vine.StartPayoff(onDone);
    }

    public void UnlockEndlessMode(Action onDone)
    {
        (onMedalShown, isFlipped, isExplained) = (onDone, false, false);
        if (originalMedalSprite.Length > 0) ResetMedal();
        CustomAudioManager.Instance.PlayJingle(m_EndlessUnlockedJingle);
        if (CurrentMenu?.FairyGuide is { } fairy) fairy.LoopAroundStable(LoopSpeed, OnFairyLoopDone);
        else OnFairyLoopDone();
        m_OnEndlessModeUnlocked?.Invoke();
    }

    void OnMedalFlipped()
    {
        isFlipped = true;
        CurrentMenu?.m_ScrollItemController.EnableScrolling();
        if (isExplained) onMedalShown?.Invoke();
    }

    public void OnEndlessModeExplained()
    {
        isExplained = true;
        if (isFlipped) onMedalShown?.Invoke();
    }

    void ResetMedal()
    {
        var medal = m_Medal!.Node;
        Tween.KillAll(medal);
        (medal.LocalPosition, medal.LocalAngles, medal.LocalScale) = (m_OriginalMedalPosition, Vector3.Zero, new(0.5f, 0.5f, 1));
        m_Medal.SwitchSprite(originalMedalSprite);
        originalMedalSprite = "";
    }

    void OnFairyLoopDone()
    {
        FlipCharacterMedal();
        m_EndlessModeParticles?.Play();
    }

    public void FlipCharacterMedal()
    {
        if (m_Medal == null)
        {
            OnMedalFlipped();
            return;
        }
        originalMedalSprite = m_Medal.CurrentSprite ?? "";
        m_SpriteSwitched = false;
        var medal = m_Medal.Node;
        m_OriginalMedalPosition = medal.LocalPosition;
        medal.LocalPosition = m_OriginalMedalPosition with { Z = MEDAL_DEPTH_ON_SPIN };
        Tween.Scale(medal, new(2, 2, 1), FlipTime).OnComplete(() => Tween.Scale(medal, new(0.5f, 0.5f, 1), FlipTime).OnComplete(OnMedalFlipped));
        Tween.Rotate(medal, new(0, FlipAngle, 0), FlipTime * 2).OnUpdate(OnFlipUpdated).OnComplete(() =>
            (medal.LocalAngles, medal.LocalPosition) = (Vector3.Zero, m_OriginalMedalPosition));
        if (m_EndlessCoinFlip != null) AudioManager.Instance.PlaySFX(m_EndlessCoinFlip);
    }

    void OnFlipUpdated()
    {
        if (m_SpriteSwitched || m_Medal!.Node.LocalAngles.Y <= GoldAngle) return;
        m_SpriteSwitched = true;
        SwitchMedalSprite();
    }
}
