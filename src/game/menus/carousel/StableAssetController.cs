using System.Collections;
using System.Numerics;
using Engine;
using Vorel.Achievements;
using Vorel.Audio;
using Vorel.Extensions;
using Vorel.Flow;
using Vorel.Sprites;

namespace Velmora;

/// <summary>The front of a horse's stable: its signs, its vine and its board, and what happens there after a ride.</summary>
public class StableAssetController : Component
{
    public const string SYMBOL_FORMAT = "Symbol{0}", SYMBOL_DEFAULT = "SymbolLily",
        CHARACTER_FLOWER_FORMAT = "Overlay_{0}", CHARACTER_FLOWER_DEFAULT = "Overlay_Lily";
    public const string GOLD_MEDAL_SPRITE_NAME = "MedallionGold";
    public const float MEDAL_DEPTH_ON_SPIN = -50;
    const float LoopSpeed = 1000, FlipTime = 1, FlipTurn = 1460, GoldAngle = 270, Patience = 20;

    [Stored] public StableScoreboard? m_Scoreboard;
    [Stored] public ProgressionVine? m_Vine;
    [Stored] public VorelSprite? m_Symbol, m_Medal, m_TopLeaf, m_CharacterFlower;
    [Stored] public List<string> m_TopLeafNames = [];
    [Stored] public Particles? m_EndlessModeParticles;
    [Stored] public List<CarouselParallaxLayer> m_ParallaxLayers = [];
    [Stored] public Node? m_ParallaxAnchor;
    [Stored] public List<Node> m_ForegroundLeftPresets = [], m_ForegroundRightPresets = [];
    [Stored] public Sound? m_EndlessUnlockedJingle, m_EndlessCoinFlip;
    Action? m_OnHighScoreStartUpadting, m_OnEndlessModeUnlocked, m_OnMedalSeen;
    eCharacterId m_CharacterId = eCharacterId.LILY;
    Vector3 m_OriginalMedalPosition;
    string m_PlainMedal = "";
    bool m_SpriteSwitched, isTurned, isTold;
    Routine? showing;

    public void Initialize(int index, eCharacterId characterId, Action? onHighScoreStartUpdating, Action? onEndlessModeUnlocked)
    {
        m_CharacterId = characterId;
        m_Vine?.Initialize(characterId);
        CheckIfEndlessMode(characterId);
        (m_OnHighScoreStartUpadting, m_OnEndlessModeUnlocked) = (onHighScoreStartUpdating, onEndlessModeUnlocked);
        string horse = characterId.Value.EnumToAssetName();
        Switch(m_Symbol, string.Format(SYMBOL_FORMAT, horse), SYMBOL_DEFAULT);
        if (m_TopLeafNames.Count > 0 && m_TopLeaf is { AtlasData: { } atlas }
            && m_TopLeafNames[Dice.Range(0, m_TopLeafNames.Count)] is var leaf && atlas.Sprites.Contains(leaf))
            m_TopLeaf.SwitchSprite(leaf);
        m_Scoreboard?.Initialize(characterId);
        foreach (var layer in m_ParallaxLayers)
            layer?.Initialize(m_ParallaxAnchor);
        ChooseForegrounds();
        Switch(m_CharacterFlower, string.Format(CHARACTER_FLOWER_FORMAT, horse), CHARACTER_FLOWER_DEFAULT);
    }

    static void Switch(VorelSprite? sprite, string name, string otherwise)
    {
        if (sprite is not { AtlasData: { } atlas }) return;
        if (!atlas.Sprites.Contains(name))
        {
            Log.Warning($"Could not find '{name}' in {atlas.Name}.");
            name = otherwise;
        }
        sprite.SwitchSprite(name);
    }

    // The two sides never show the same.
    void ChooseForegrounds()
    {
        int left = Dice.Range(0, m_ForegroundLeftPresets.Count), right = Dice.Range(0, m_ForegroundRightPresets.Count);
        if (right == left && m_ForegroundRightPresets.Count > 0) right = (left + 1) % m_ForegroundRightPresets.Count;
        Only(m_ForegroundLeftPresets, left);
        Only(m_ForegroundRightPresets, right);

        static void Only(List<Node> presets, int chosen)
        {
            for (int i = 0; i < presets.Count; i++)
                if (presets[i] != null) presets[i].Active = i == chosen;
        }
    }

    public void Refresh(eCharacterId characterId)
    {
        m_Vine?.Refresh(characterId);
        m_Scoreboard?.Refresh(characterId);
    }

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
        yield return Show(eMoment.Flower, OpenFlower);
        yield return Show(eMoment.Record, m_Scoreboard is { } board ? board.StartPayoff : null);
        yield return Show(eMoment.Medal, UnlockEndlessMode);
        if (PayoffController.IsInPayoff) PayoffController.ResumePayoff();
    }

    static MainMenuView? OpenMenu => FlowManager.Current?.CurrentView as MainMenuView;

    // A page that lies over it only puts it off: then it begins anew. So it does once for a finger that turned the horses.
    IEnumerator Show(eMoment moment, Action<Action>? show)
    {
        for (bool wasTurned = false; Owed.Is(moment, m_CharacterId);)
        {
            while (OpenMenu == null) yield return null;
            yield return LeadHere(OpenMenu.m_ScrollItemController);
            bool isOver = show == null;
            show?.Invoke(() => isOver = true);
            for (float t = 0; !isOver && OpenMenu != null && t < Patience; t += Time.Delta) yield return null;
            if (OpenMenu == null) continue;
            if (wasTurned || IsHere(OpenMenu.m_ScrollItemController)) Owed.Seen(moment, m_CharacterId);
            wasTurned = true;
        }
    }

    bool IsHere(CarouselScrollItemController horses) => horses.GetSelectedComponent()?.ItemID == m_CharacterId.Value.EnumToAssetName();

    IEnumerator LeadHere(CarouselScrollItemController horses)
    {
        if (IsHere(horses)) yield break;
        horses.ScrollTo(m_CharacterId);
        do yield return null;
        while (horses.IsScrolling);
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
        (m_OnMedalSeen, isTurned, isTold) = (onDone, false, false);
        if (m_PlainMedal.Length > 0) LayMedalBack();
        CustomAudioManager.Instance.PlayJingle(m_EndlessUnlockedJingle);
        if (OpenMenu?.FairyGuide is { } fairy) fairy.LoopAroundStable(LoopSpeed, OnFairyLoopDone);
        else OnFairyLoopDone();
        m_OnEndlessModeUnlocked?.Invoke();
    }

    void OnMedalTurned()
    {
        isTurned = true;
        if (isTold) m_OnMedalSeen?.Invoke();
    }

    public void OnEndlessModeTold()
    {
        isTold = true;
        if (isTurned) m_OnMedalSeen?.Invoke();
    }

    void LayMedalBack()
    {
        var medal = m_Medal!.Node;
        Tween.KillAll(medal);
        (medal.LocalPosition, medal.LocalAngles, medal.LocalScale) = (m_OriginalMedalPosition, Vector3.Zero, new(0.5f, 0.5f, 1));
        m_Medal.SwitchSprite(m_PlainMedal);
        m_PlainMedal = "";
    }

    // Whoever turned the horses meanwhile is led back: this comes but once.
    void OnFairyLoopDone()
    {
        if (OpenMenu is { m_ScrollItemController: var horses }) Run(LeadHere(horses));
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
        m_PlainMedal = m_Medal.CurrentSprite ?? "";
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

    /// <summary>For the makers of the scene.</summary>
    public void SetupAllAssets(eCharacterId character)
    {
        m_Vine?.PlaceAllItems(character);
    }
}
