/*
 * Fills a list of battle members with damage figures and gauges. The Initialize overloads of the
 * list turn their different sources into the same tuples of character, damage and assist flag, and
 * Fill hands these to the rows bound in the scene. A row stores its numbers, then switches its
 * object off and on, so that OnEnable starts the routine that moves gauge and figure together. The
 * popup at the end supplies a group summary and the reference damage that the gauges are measured
 * against.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>What each member of a team has done: a row for everybody, in the order of the source.</summary>
public sealed class UIBattleSummary : Behaviour
{
    [Bind] public UIBattleSummaryElement[] contents = [];

    /// <summary>
    /// Heroes come before supporters, so supporters are the first to be lost when there are too few
    /// rows.
    /// </summary>
    public void Initialize(GroupSummary groupSummary, long damageRef, bool playGauge) =>
        Fill(groupSummary.Heroes.Concat(groupSummary.Supporters)
        .Select(hero => (hero.HeroId, hero.SumAllDamageGiven(BattleEntityType.Character, true), IsAssistCharacterCheck(hero.ServerId))),
        damageRef, playGauge);

    public void Initialize(IEnumerable<KeyValuePair<long, long>> damageReport, long damageRef, bool playGauge) =>
        Fill(damageReport.Select(static entry => (entry.Key, entry.Value, false)), damageRef, playGauge);

    /// <summary>
    /// A team setting holds no battle figures, so each damage is zero and each gauge rests at its
    /// offset, whatever damageRef is.
    /// </summary>
    public void Initialize(ArenaTeamSettingDB arenaTeamSettingDB, long damageRef, bool playGauge) => Fill(
        (arenaTeamSettingDB.MainCharacters ?? []).Concat(arenaTeamSettingDB.SupportCharacters ?? [])
        .Select(static member => (member.UniqueId, 0L, false)), damageRef, playGauge);

    /// <summary>
    /// The bound rows set the limit: with 4 rows and 6 members the last 2 members are dropped, and
    /// with 6 rows and 4 members the last 2 rows are hidden. A hidden row comes back by itself,
    /// because its Initialize activates it again.
    /// </summary>
    private void Fill(IEnumerable<(long Character, long Damage, bool IsAssist)> members, long damageRef, bool playGauge)
    {
        var row = 0;
        foreach (var (character, damage, isAssist) in members.Take(contents.Length))
            contents[row++].Initialize(character, damage, damageRef, playGauge, false, isAssist);
        foreach (var rest in contents.Skip(row))
            rest.SceneObject.SetActive(false);
    }

    /// <summary>
    /// Any missing link in the chain, such as no battle task or no assist info, gives null, and the
    /// comparison with true turns that into false.
    /// </summary>
    public static bool IsAssistCharacterCheck(long serverId) =>
        TaskManager.Instance.GetTask<ZorvBattleTask>()?.Battle?.Setting.ClanAssistUseInfo?.Exists(lent =>
            lent.CharacterDBId == serverId) == true;
}

/// <summary>One member: her damage grows with a gauge that compares it with the best.</summary>
public sealed class UIBattleSummaryElement : Behaviour
{
    /// <summary>Stands for no damage.</summary>
    private const float gaugeOffset = 0.02f;

    public float gaugeFillDuration = 1.2f;
    public Color mainEntityBackgroundColor, supportEntityBackgroundColor, tssEntityBackgroundColor;
    public Color mainEntityGaugeColor, supportEntityGaugeColor, tssEntityGaugeColor;
    [Bind] public Label damageLabel = null!;
    [Bind] public Label nameLabel = null!;
    [Bind] public Sprite backgroundSprite = null!;
    [Bind] public Sprite gaugeSprite = null!;
    [Bind] public SceneObject assistIcon = null!;
    [Bind] public Picture characterTexture = null!;
    [Bind] public Slider gaugeSlider = null!;
    [Bind] public Widget damageWidget = null!;

    private long damage;
    private float gaugeGoal, damageLabelHeight, fullHeight;
    private bool playAnimation = true;

    protected override void OnCreate()
    {
        gaugeSlider.Foreground = gaugeSprite;
        // The figure rides on the gauge: it was drawn on a full one.
        fullHeight = gaugeSlider.GetComponent<Widget>()!.Height;
        // What is left is the figure's height on an empty gauge. With a gauge 300 high and a
        // figure drawn at 310 this is 10, and Show then puts the figure at 160 for a half-full
        // gauge.
        damageLabelHeight = damageWidget.Transform.LocalPosition.Y - fullHeight;
    }

    public void Initialize(long characterId, long damageGiven, long damageRef, bool playAnimation, bool isTss, bool isAssist)
    {
        this.playAnimation = playAnimation;
        nameLabel.Text = DataManager.Need<LocalizeEtcData>().GetName(isTss ? ParcelType.TSS : ParcelType.Character, characterId);
        if (DataManager.Need<CharacterData>().TryGetCharacterData(characterId, out var row))
        {
            characterTexture.Address = row.TextureDir;
            (backgroundSprite.Color, gaugeSprite.Color) = row.SquadType switch
            {
                SquadType.Main or SquadType.TSS when row.TacticEntityType == TacticEntityType.Vehicle =>
                    (tssEntityBackgroundColor, tssEntityGaugeColor),
                SquadType.Main or SquadType.TSS => (mainEntityBackgroundColor, mainEntityGaugeColor),
                SquadType.Support => (supportEntityBackgroundColor, supportEntityGaugeColor),
                _ => (backgroundSprite.Color, gaugeSprite.Color),
            };
        }
        damage = damageGiven;
        // A reference of zero would make the division meaningless, so the goal is then the bare
        // offset. Otherwise 128450 against 141000 gives about 0.911 + 0.02 = 0.931.
        gaugeGoal = damageRef == 0 ? gaugeOffset : (float)damage / damageRef + gaugeOffset;
        assistIcon.SetActive(isAssist);
        // OnEnable starts the fill, so the object is toggled even when it is already active. This
        // has to stay last, since the routine reads the damage, goal and animation flag set above.
        SceneObject.SetActive(false);
        SceneObject.SetActive(true);
    }

    protected override void OnEnable() => StartRoutine(CoFill());

    private IEnumerator CoFill()
    {
        // The value starts at the offset and runs slightly ahead of the share, so the loop ends a
        // little before the full duration: a goal of 0.52 is reached at a share of about 0.96. A
        // goal equal to the offset skips the loop, and the call after it sets the exact end state.
        if (playAnimation)
            for (var (value, share) = (gaugeOffset, 0f); value < gaugeGoal; value = gaugeGoal * share + gaugeOffset)
            {
                Show(value, share);
                yield return null;
                share += Time.Delta / gaugeFillDuration;
            }
        Show(gaugeGoal, 1);
    }

    private void Show(float value, float share)
    {
        gaugeSlider.Value = value;
        var place = damageWidget.Transform.LocalPosition;
        // The goal can exceed 1 when a member's damage equals the reference, so the cap keeps the
        // figure from rising above the gauge.
        damageWidget.Transform.LocalPosition = new Vector3(place.X, damageLabelHeight + fullHeight * Math.Min(1, value), place.Z);
        damageLabel.Text = share >= 1 ? $"{damage:N0}" : $"{Math.Round((double)damage * share):N0}";
    }
}

/// <summary>The player's own team after a battle.</summary>
public sealed class UIPopup_BattleSummary : UIBase
{
    [Bind] public UIBattleSummary uiBattleSummary = null!;

    /// <summary>The best performer's gauge stays a little below the top.</summary>
    public void Initialize(GroupSummary groupSummary, bool playGauge)
    {
        // A tenth is added in whole numbers: a best of 1000 gives a reference of 1100 and a gauge
        // of about 0.93. If nobody did damage the reference is 0, which the rows handle.
        var highest = groupSummary.GetHighestDamageGiven(BattleEntityType.Character, true);
        uiBattleSummary.Initialize(groupSummary, highest + highest / 10, playGauge);
    }

    public override void Sample() =>
        uiBattleSummary.Initialize([new(10001, 128450), new(10003, 96200), new(10004, 45310), new(10006, 12900), new(10009, 30500),
            new(10010, 0)], 141000, true);
}
