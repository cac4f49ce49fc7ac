/*
 * Draws a boss's hit points as several lines stacked on one bar, with a trail that follows each
 * loss after a delay. ProgressAnimation holds the arithmetic, AnimationHPBar runs it in its own
 * Update and sets sliders and colours, and BossHPBar adds name, numbers and shield. Initialize has
 * to run first, since it sets the fighter and the number of lines. From then on AnimationHPBar
 * calls back into BossHPBar on each update to refresh the texts. RaidBossHPBar adds the attack and
 * groggy gauges.
 */
namespace Zorv.Screens;

/// <summary>How far behind its target a boss's lost strength still shows. All rates are shares of the whole.</summary>
public static class ProgressAnimation
{
    [Authored]
    public sealed class HpAnimationData
    {
        // Its template sets these.

        /// <summary>Seconds before the trail begins to move.</summary>
        public float Delay { get; set; } = 0.5f;
        /// <summary>
        /// Decides how the trail gathers speed: at 1 the logarithm is 0, so LogX stays 1 and Speed
        /// grows evenly; above 1 LogX itself grows and the trail speeds up more and more.
        /// </summary>
        public float InitialLogX { get; set; } = 1;

        /// <summary>Lines a picture that it gains with each one.</summary>
        public float LogRate { get; set; } = 0.005f;

        /// <summary>
        /// TargetHpRate is the real share of hit points, CurrentAnimatedHpRate the trail's, and
        /// PrevAnimatedHpRate the trail's before the latest Update.
        /// </summary>
        public float ElapsedTime, TargetHpRate = 1, PrevAnimatedHpRate = 1, CurrentAnimatedHpRate = 1, Speed, LogX = 1;
        public int MaxStep;

        /// <summary>
        /// Lines count from the bottom. With 5 lines a rate of 0.5 is 2.5 lines, so step 2 with its
        /// slider at 0.5; a rate of 1 would floor to 5 and is held at step 4 with a full slider.
        /// </summary>
        public int TargetStep => StepOf(TargetHpRate);
        public int CurrentStep => StepOf(CurrentAnimatedHpRate);
        public bool IsStepChanged => StepOf(PrevAnimatedHpRate) != CurrentStep;
        public float AnimationSliderValue => Math.Clamp(CurrentAnimatedHpRate * MaxStep - CurrentStep, 0, 1);
        /// <summary>
        /// The sliders draw the line that the trail is on. While the target is on another line this
        /// one is shown empty, so only the trail is seen in it: with 5 lines, a target of 0.5 and a
        /// trail at 0.9, this is 0 and the trail's slider 0.5.
        /// </summary>
        public float HpSliderValue => TargetStep != CurrentStep ? 0 : Math.Clamp(TargetHpRate * MaxStep - TargetStep, 0, 1);

        /// <summary>0 is the last line.</summary>
        private int StepOf(float rate) => Math.Min(MaxStep - 1, (int)MathF.Floor(rate * MaxStep));
    }

    public static void InitializeAnimationData(HpAnimationData data, int maxStep)
    {
        data.ElapsedTime = 0;
        data.MaxStep = maxStep;
        data.LogX = data.InitialLogX;
        data.Speed = 0;
        data.TargetHpRate = data.PrevAnimatedHpRate = data.CurrentAnimatedHpRate = 1;
    }

    public static void Update(HpAnimationData data, float targetHpRate)
    {
        // Copied even when nothing moves, so IsStepChanged turns false again on the update after a
        // change of line.
        data.PrevAnimatedHpRate = data.CurrentAnimatedHpRate;
        // Comparing floats exactly works here, because Min and Max below end on the very value of
        // the target.
        if (targetHpRate == data.CurrentAnimatedHpRate && targetHpRate == data.TargetHpRate)
            return;
        // Set before the delay is looked at, so the real bar drops at once while the trail still
        // waits.
        data.TargetHpRate = targetHpRate;
        // The wait counts from the first change and further hits don't restart it; ElapsedTime
        // goes back to 0 only when the trail arrives or the bar is initialized.
        if (data.ElapsedTime < data.Delay)
        {
            data.ElapsedTime += Time.Delta;
            return;
        }
        data.LogX += MathF.Log(data.LogX) * Time.Delta;
        data.Speed += data.LogX * data.LogRate;
        // Speed is in lines per update, so it is divided by the number of lines to give a share of
        // the whole: 0.005 with 10 lines moves the rate by 0.0005.
        var step = data.Speed / data.MaxStep;
        // Moves either way, so healing is followed as well, and stops at the target instead of
        // passing it.
        data.CurrentAnimatedHpRate = data.CurrentAnimatedHpRate < targetHpRate
            ? Math.Min(targetHpRate, data.CurrentAnimatedHpRate + step) : Math.Max(targetHpRate, data.CurrentAnimatedHpRate - step);
        if (data.CurrentAnimatedHpRate == targetHpRate)
            OnAnimationFinished(data);
    }

    /// <summary>
    /// Puts speed and delay back to their start, so the next hit waits again; a hit that lands
    /// while the trail still moves is followed without a pause.
    /// </summary>
    public static void OnAnimationFinished(HpAnimationData data)
    {
        data.Speed = 0;
        data.ElapsedTime = 0;
        data.LogX = data.InitialLogX;
    }
}

/// <summary>More strength than one bar can show, line under line; what was lost follows a little later.</summary>
public sealed class AnimationHPBar : Behaviour
{
    public Color[] hpColorsHuman = [], hpColorsMechanic = [], hpColorsTerror = [], hpColorsNormal = [], hpColorsElastic = [];
    [Bind] public Sprite NextHpBar = null!;
    [Bind] public Sprite CurrentHpBar = null!;
    [Bind(Optional = true)] public Sprite? ThumbSprite;
    [Bind] public Slider AniSlider = null!;
    [Bind] public Slider HpBarSlider = null!;

    private readonly ProgressAnimation.HpAnimationData hpAnimationData = new();
    private Character? character;
    private Action<Character>? onUpdateFinished;

    public int TargetStep => hpAnimationData.TargetStep;

    public void Initialize(Character ch, int count, Action<Character>? actionAfterUpdate)
    {
        SceneObject.SetActive(true);
        // At least one line, as MaxStep is a divisor in the animation and 0 would give a top step
        // of -1.
        ProgressAnimation.InitializeAnimationData(hpAnimationData, Math.Max(1, count));
        HpBarSlider.Value = AniSlider.Value = 1;
        // Has to be set before ApplyColor, which reads the armour type from it; it also lets
        // Update begin its work.
        character = ch;
        onUpdateFinished = actionAfterUpdate;
        ThumbSprite?.SceneObject.SetActive(true);
        ApplyColor(hpAnimationData.MaxStep - 1);
    }

    protected override void Update()
    {
        if (character is null)
            return;
        ProgressAnimation.Update(hpAnimationData, character.MaxHitPoint > 0 ? character.HitPoint / (float)character.MaxHitPoint : 0);
        // Runs after the new target is stored, so the listener reads the current TargetStep.
        onUpdateFinished?.Invoke(character);
        // The colour goes with the trail's line, not the target's, because both sliders are drawn
        // for that line.
        if (hpAnimationData.IsStepChanged)
            ApplyColor(hpAnimationData.CurrentStep);
        AniSlider.Value = hpAnimationData.AnimationSliderValue;
        HpBarSlider.Value = hpAnimationData.HpSliderValue;
        if (hpAnimationData.TargetHpRate <= 0)
            ThumbSprite?.SceneObject.SetActive(false);
    }

    private void ApplyColor(int step) => ApplyColor(step, character!.ArmorType switch
    {
        ArmorType.LightArmor => hpColorsHuman,
        ArmorType.HeavyArmor => hpColorsMechanic,
        ArmorType.Unarmed => hpColorsTerror,
        ArmorType.Normal => hpColorsNormal,
        ArmorType.ElasticArmor => hpColorsElastic,
        _ => [],
    });

    /// <summary>Under a line one sees the next one's colour.</summary>
    internal void ApplyColor(int step, Color[] palette)
    {
        // A rate below 0 gives a negative step: no line is left, and both sprites vanish.
        if (step < 0)
        {
            NextHpBar.Alpha = CurrentHpBar.Alpha = 0;
            return;
        }
        if (palette.Length == 0)
            return;
        // Colours repeat when there are more lines than colours: with 5 colours step 5 takes the
        // first again, and the line under it the last, just as step 4 does.
        var index = step % palette.Length;
        NextHpBar.Color = palette[index > 0 ? index - 1 : ^1];
        NextHpBar.Alpha = step > 0 ? 1 : 0;
        CurrentHpBar.Color = palette[index];
        CurrentHpBar.Alpha = 1;
    }
}

/// <summary>The one large bar of a boss.</summary>
public class BossHPBar : HPWidgetBase
{
    [Bind(Optional = true)] public Picture? bossTexture;
    [Bind] public Label nameLabel = null!;
    [Bind] public Label hpLabel = null!;
    [Bind(Optional = true)] public Label? abbreviationPrefixLabel;
    [Bind] public Label abbreviationLabel = null!;
    [Bind(Optional = true)] public WidgetFloater? championIcon;
    [Bind(Optional = true)] public Slider? bossShieldBarSlider;
    [Bind] public AnimationHPBar AniHpBar = null!;

    private int? cachedStep;
    private long shownHp = -1;
    private bool isBoss;

    public override void Initialize(CharacterVisual visual, UIHPBar parent)
    {
        base.Initialize(visual, parent);
        var fighter = visual.Character!;
        isBoss = fighter.TacticEntityType == TacticEntityType.Boss;
        cachedStep = null;
        // The shown value is never below 0, so -1 makes the first call write the text; the null
        // step does the same for the line count.
        shownHp = -1;
        var characters = DataManager.Need<CharacterData>();
        var row = characters.GetCharacterData(fighter.CharacterId);
        championIcon?.Initialize(visual.Floater!, new(0, row.HpBarHeight, 0), default);
        // Hit points that one line stands for. With 240,000 hit points and 100,000 a line, 2.4 is
        // rounded up to 3 lines; a factor of 0 or less gives a single line.
        var line = isBoss ? characters.GetRaidBossHpBarAbbreviationFactor(fighter.Level)
            : characters.GetStandardHpBarAbbreviationFactor(fighter.Level);
        bossTexture?.SetTexture(row.TextureBoss, null);
        nameLabel.Text = DataManager.Need<LocalizeEtcData>().GetName(row.LocalizeEtcId);
        SceneObject.SetActive(true);
        AniHpBar.Initialize(fighter, line > 0 ? (int)MathF.Ceiling(fighter.MaxHitPoint / (float)line) : 1, OnHitPointChanged);
        // Fills the texts right away instead of waiting for the bar's first Update.
        OnHitPointChanged(fighter);
    }

    private void OnHitPointChanged(Character fighter)
    {
        // The step counts from 0, so step 2 is told as 3 lines; on the last line the number and
        // its prefix are hidden.
        if (AniHpBar.TargetStep is var step && step != cachedStep)
        {
            cachedStep = step;
            abbreviationPrefixLabel?.SceneObject.SetActive(step >= 1);
            abbreviationLabel.SceneObject.SetActive(step >= 1);
            if (step >= 1)
                abbreviationLabel.Text = $"{step + 1}";
        }
        var left = Math.Max(fighter.HitPoint, 0);
        if (left == shownHp)
            return;
        shownHp = left;
        hpLabel.Text = isBoss ? $"{left:#,0} / {fighter.MaxHitPoint:#,0}" : $"{left} / {fighter.MaxHitPoint}";
    }

    protected override void Update()
    {
        // Only the shield is handled here, since the hit points come through OnHitPointChanged.
        if (bossShieldBarSlider == null || Visual?.Character is not Character fighter)
            return;
        var shield = fighter.CurrentShield;
        bossShieldBarSlider.SceneObject.SetActive(shield is not null);
        if (shield is not null)
            bossShieldBarSlider.Value = shield.MaxHP > 0 ? shield.CurrentHP / (float)shield.MaxHP : 0;
    }

    public override void Unload()
    {
        if (bossTexture != null)
            bossTexture.Texture = null;
        base.Unload();
    }

    private const long SampleBoss = 20006;

    /// <summary>
    /// Doesn't initialize the inner bar, whose Update does nothing without a character, so the
    /// values set here stay. Step 2 fits the 3 lines in the label.
    /// </summary>
    internal void Sample()
    {
        SceneObject.SetActive(true);
        nameLabel.Text = DataManager.Need<LocalizeEtcData>().GetName(ParcelType.Character, SampleBoss);
        hpLabel.Text = "128,400 / 240,000";
        abbreviationLabel.Text = "3";
        AniHpBar.ApplyColor(2, AniHpBar.hpColorsHuman);
        AniHpBar.AniSlider.Value = 0.72f;
        AniHpBar.HpBarSlider.Value = 0.6f;
    }
}

/// <summary>Also tells when the boss will strike, and when it can be knocked over.</summary>
public sealed class RaidBossHPBar : BossHPBar
{
    [Bind(Optional = true)] public Sprite[] AtgSprites = [];
    [Bind(Optional = true)] public GroggyGauge? groggyBarSlider;

    private RaidBossCharacter? raidBossCharacter;

    public override void Initialize(CharacterVisual visual, UIHPBar parent)
    {
        base.Initialize(visual, parent);
        // Null for a fighter of another kind, and then Update leaves the gauges alone.
        raidBossCharacter = visual.Character as RaidBossCharacter;
    }

    protected override void Update()
    {
        if (raidBossCharacter is not RaidBossCharacter boss)
            return;
        var full = (float)boss.CurrentStat[StatType.ActiveGauge];
        var rate = full > 0 ? boss.CurrentActiveGauge / full : 0;
        for (var i = 0; i < AtgSprites.Length; i++)
            AtgSprites[i].FillAmount = rate * AtgSprites.Length - i;
        base.Update();
        if (groggyBarSlider == null || TaskManager.Instance.GetTask<ZorvBattleTask>()?.Handler is not BattleSceneHandler handler
            || handler == null)
            return;
        groggyBarSlider.SetGaugeState(!boss.HasStatus(HeroStatus.ImmuneGroggyGaugeAdd));
        // While the boss is down the gauge is held full, whatever ratio the battle logic reports.
        groggyBarSlider.SetValue(boss.CurrentBehavior == BehaviorType.Groggy ? 1 : handler.LogicComponent.RaidBossGroggyRatio);
    }
}
