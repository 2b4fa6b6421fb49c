// What was won and is still to be seen here: a flower, a record, a medal that turns to gold.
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
    const float LoopSpeed = 1000, FlipTime = 1, FlipTurn = 1460, GoldAngle = 270;

    [Stored] public VorelSprite? m_Medal;
    [Stored] public Particles? m_EndlessModeParticles;
    [Stored] public Sound? m_EndlessUnlockedJingle, m_EndlessCoinFlip;
    Action? m_OnHighScoreStartUpadting, m_OnEndlessModeUnlocked, onMedalSeen;
    Vector3 m_OriginalMedalPosition;
    string plainMedal = "";
    bool m_SpriteSwitched, isTurned, isTold;
    Routine? showing;

    /// <summary>The horse that has won its last flower gets its gold with a flip, before somebody's eyes.</summary>
    public void CheckIfEndlessMode(eCharacterId character)
    {
        if (CustomAchievementManager.Instance.AreAllAchievementsEarned(character) && !Owed.Is(eMoment.Medal, character)) SwitchMedalSprite();
    }

    public void SwitchMedalSprite()
    {
        if (m_Medal is { AtlasData: { } atlas } && atlas.Sprites.Contains(GOLD_MEDAL_SPRITE_NAME)) m_Medal.SwitchSprite(GOLD_MEDAL_SPRITE_NAME);
    }

    public void UpdateHighScore() => StartPayoffSequence();

    /// <summary>All that is still owed here, one after the other.</summary>
    public void StartPayoffSequence()
    {
        m_OnHighScoreStartUpadting?.Invoke();
        if (showing is not { IsOver: false }) showing = Run(ShowOwed());
    }

    IEnumerator ShowOwed()
    {
        foreach (var moment in Owed.AtStable)
            yield return Show(moment, moment switch
            {
                eMoment.Flower => OpenFlower,
                eMoment.Record => m_Scoreboard is { } board ? board.StartPayoff : null,
                eMoment.Medal => UnlockEndlessMode,
                _ => throw new NotSupportedException($"No stable shows {moment}"),
            });
        if (PayoffController.IsInPayoff) PayoffController.ResumePayoff();
    }

    static MainMenuView? OpenMenu => FlowManager.Current?.CurrentView as MainMenuView;

    IEnumerator Show(eMoment moment, Action<Action>? show)
    {
        while (OpenMenu == null) yield return null;
        yield return OpenMenu.m_ScrollItemController.Show(moment, m_CharacterId, show);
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
        (onMedalSeen, isTurned, isTold) = (onDone, false, false);
        if (plainMedal.Length > 0) LayMedalBack();
        CustomAudioManager.Instance.PlayJingle(m_EndlessUnlockedJingle);
        if (OpenMenu?.FairyGuide is { } fairy) fairy.LoopAroundStable(LoopSpeed, OnFairyLoopDone);
        else OnFairyLoopDone();
        m_OnEndlessModeUnlocked?.Invoke();
    }

    void OnMedalTurned()
    {
        isTurned = true;
        OpenMenu?.m_ScrollItemController.LetTurn();
        if (isTold) onMedalSeen?.Invoke();
    }

    public void OnEndlessModeTold()
    {
        isTold = true;
        if (isTurned) onMedalSeen?.Invoke();
    }

    void LayMedalBack()
    {
        var medal = m_Medal!.Node;
        Tween.KillAll(medal);
        (medal.LocalPosition, medal.LocalAngles, medal.LocalScale) = (m_OriginalMedalPosition, Vector3.Zero, new(0.5f, 0.5f, 1));
        m_Medal.SwitchSprite(plainMedal);
        plainMedal = "";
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
            OnMedalTurned();
            return;
        }
        plainMedal = m_Medal.CurrentSprite ?? "";
        m_SpriteSwitched = false;
        var medal = m_Medal.Node;
        m_OriginalMedalPosition = medal.LocalPosition;
        medal.LocalPosition = m_OriginalMedalPosition with { Z = MEDAL_DEPTH_ON_SPIN };
        Tween.Scale(medal, new(2, 2, 1), FlipTime).OnDone(() => Tween.Scale(medal, new(0.5f, 0.5f, 1), FlipTime).OnDone(OnMedalTurned));
        Tween.Turn(medal, new(0, FlipTurn, 0), FlipTime * 2).OnStep(OnFlipUpdated).OnDone(() =>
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
