using Enhancement = Velmora.eArmourId.eEnhancement;

namespace Velmora.Stage;

/// <summary>What is shown before the horse sets out: its armor, its energy, its speed burst.</summary>
sealed class RideStart
{
    const float BarHeight = 90, ViewHeight = 768, OffscreenX = -1400, MeterY = 300;

    public readonly WidescreenBars Bars;
    public readonly SpeedBurstContext Burst;
    public readonly LowEnergySequence LowEnergy;
    public readonly RideIntroContext Intro;

    public RideStart(Node ui, Node scene, RideRider rider, RideCameraRig rig, RideHud hud)
    {
        Bars = new Node("WidescreenBars", ui).Add<WidescreenBars>();
        (Bars.m_TopBar, Bars.m_BottomBar) = (Bar("TopBar", 1), Bar("BottomBar", -1));
        Bars.m_PetalMeter = hud.PetalMeter;
        Bars.m_PowerUpMeter = hud.PowerMeter;
        Bars.m_EmberUI = hud.Embers;
        Bars.m_HeartUI = hud.Hearts;

        Burst = new Node("SpeedBurst", ui).Add<SpeedBurstContext>();
        Burst.m_WidescreenBars = Bars;
        Burst.m_HappinessMeter = EnergyMeters.Full(Burst.Node, OffscreenX, MeterY, rider.Controller);
        SpeedLines.Make(ui, Burst);
        var show = new Node("Show", Burst.Node).Add<SpeedBurstHappinessMeterState>();
        show.m_SpeedBurstStateId = eSpeedBurstStateId.HAPPINESSMETER_STATE.Value;
        var boom = new Node("Boom", Burst.Node).Add<SpeedBurstSonicBoomState>();
        boom.m_SpeedBurstStateId = eSpeedBurstStateId.SONICBOOM_STATE.Value;
        boom.m_Player = rider.Controller;
        boom.m_RideCamera = rig.RideCamera;
        boom.m_TimeScale = 0.35f;
        Burst.States = [show, boom];

        LowEnergy = new Node("LowEnergy", ui).Add<LowEnergySequence>();
        LowEnergy.m_WideScreenBars = Bars;
        LowEnergy.m_HappinessMeter = EnergyMeters.Low(LowEnergy.Node, OffscreenX, MeterY);

        Intro = new Node("Intro", scene).Add<RideIntroContext>();
        Intro.m_WideScreenBars = Bars;
        Intro.AddState<RideIntroShowBlackBarsState>(eRideIntroStateId.SHOW_BLACK_BARS);
        AddEnhancementState<RideIntroPowerUpMeterState>(eRideIntroStateId.POWER_UP_METER_STATE, Enhancement.POWERUP).m_PowerUpMeter = hud.PowerMeter;
        AddEnhancementState<RideIntroHeartState>(eRideIntroStateId.HEART_STATE, Enhancement.HEART).m_HeartController = hud.Hearts;
        AddEnhancementState<RideIntroPetalMeterState>(eRideIntroStateId.PETAL_METER_STATE, Enhancement.PETAL).m_PetalMeter = hud.PetalMeter;
        AddEnhancementState<RideIntroEmberState>(eRideIntroStateId.EMBER_STATE, Enhancement.EMBER).m_EmberUI = hud.Embers;
        Intro.AddState<RideIntroAllEnhancementsState>(eRideIntroStateId.ALL_ENHANCEMENTS_STATE).m_SFX = Sounds.Effect("Ride_Armor_1");
        var hide = Intro.AddState<RideIntroHideBlackBarsState>(eRideIntroStateId.HIDE_BLACK_BARS);
        hide.m_SpeedBurstContext = Burst;
        hide.m_LowEnergySequence = LowEnergy;
    }

    Node Bar(string name, int side)
    {
        var bar = new Node(name, Bars.Node) { LocalPosition = V(OffscreenX * side, side * (ViewHeight - BarHeight) / 2, 60), LocalScale = V(1400, BarHeight, 1) };
        var quad = Ui.Quad(bar, "Vorel Works/Unlit Transparent");
        quad.SharedMaterial!.Tint = ToColor(Hex(0x2A1238));
        bar.Add<WidescreenBar>();
        return bar;
    }

    T AddEnhancementState<T>(eRideIntroStateId id, Enhancement enhancement) where T : RideIntroEnhancementState, new()
    {
        var it = Intro.AddState<T>(id);
        (it.m_Enhancement, it.m_EnhancementSFX) = (enhancement, Sounds.All("Ride_Armor"));
        return it;
    }
}
