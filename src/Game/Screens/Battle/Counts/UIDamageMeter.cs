/*
 * Shows raid members as rows ordered by damage. RefreshDamageMeter picks the members to show,
 * finds each a row and hands it rank, height and damage; the row then moves and fills towards
 * these in its own Update. The first row belongs to the player, so Initialize has to run before
 * the first update, to clear the rows and name that one. A member keeps the same row while shown,
 * which lets rows slide past each other instead of swapping contents.
 */
using System.Globalization;
using System.Numerics;

namespace Zorv.Screens;

/// <summary>Ranks the members of a raid by what they did to its boss. The player's own row is always there.</summary>
public sealed class UIDamageMeter : Behaviour
{
    /// <summary>
    /// Index of the player's row in uiElements, not her place on the screen, which follows from the
    /// ranking.
    /// </summary>
    private const int PlayerMeterUIIndex = 0;

    [Bind] public Grid grid = null!;
    [Bind(Optional = true)] public ButtonActivator? meterButton;
    [Bind] public UIDamageMeterElement[] uiElements = [];

    private readonly List<string> memberNameList = [];
    private readonly List<(int Rank, RaidMemberDescription Member)> waiting = [];
    private bool memberInit;

    public long HighestDamage { get; private set; }

    public int PlayerRank => uiElements[PlayerMeterUIIndex].Rank;

    public long PlayerDamage => uiElements[PlayerMeterUIIndex].Damage;

    protected override void OnCreate()
    {
        if (meterButton == null)
            return;
        meterButton.onClick.Add(OnClickMeter);
        meterButton.OnActive = TurnOn;
        meterButton.OnInactive = TurnOff;
    }

    public void TurnOn() => grid.SceneObject.SetActive(true);

    public void TurnOff() => grid.SceneObject.SetActive(false);

    /// <summary>
    /// OnCreate hooks this up only where there is a button; another caller has to check that first.
    /// </summary>
    public void OnClickMeter() => meterButton!.IsActive = !meterButton.IsActive;

    public void Initialize()
    {
        if (meterButton != null)
            meterButton.IsActive = false;
        foreach (var element in uiElements)
            element.Clear();
        var info = ZorvAccount.Instance.AccountInfo;
        // Has to follow the loop, since Clear wipes the ServerId by which the row is known.
        uiElements[PlayerMeterUIIndex].SetUser(info.AccountServerId,
            ZorvAccount.Instance.CharacterInventory.Find(info.RepresentCharacterServerId)?.UniqueId ?? 0, info.Nickname);
        memberInit = false;
        memberNameList.Clear();
    }

    public void RefreshDamageMeter(DamageUpdatedEventArgs e)
    {
        CheckNewMember(e.RaidMembers);
        var player = ZorvAccount.Instance.AccountInfo.AccountServerId;
        var shown = e.RaidMembers.TakeGreatestDamage(uiElements.Length, player);
        if (shown.Count == 0)
            return;
        // Refresh takes this mark off a row, so rows still marked after the loop over the members
        // are free.
        foreach (var element in uiElements)
            element.NeedRefresh = true;
        HighestDamage = shown[0].DamageGiven;
        waiting.Clear();
        for (var i = 0; i < shown.Count; i++)
        {
            var member = shown[i];
            // The player's rank is asked of all members, because her index among those shown need
            // not be her rank.
            if (member.AccountId == player)
                Refresh(uiElements[PlayerMeterUIIndex], e.RaidMembers.GetRank(player), i, member);
            else if (Array.Find(uiElements, element => element.ServerId == member.AccountId) is UIDamageMeterElement known)
                Refresh(known, i + 1, i, member);
            else
                waiting.Add((i + 1, member));
        }
        // Rows whose members fell out of the ranking go to the new ones.
        foreach (var element in uiElements)
        {
            if (!element.NeedRefresh)
                continue;
            if (waiting.Count == 0)
            {
                // The hidden row keeps its ServerId, so a member who returns finds it again unless
                // it was given away meanwhile.
                element.SceneObject.SetActive(false);
                continue;
            }
            // Newcomers wait in ranking order, and places count from zero: rank 3 stands at place
            // 2.
            var (rank, member) = waiting[0];
            waiting.RemoveAt(0);
            element.SetUser(member.AccountId, member.CharacterId, member.AccountName ?? "");
            Refresh(element, rank, rank - 1, member);
        }
    }

    private void Refresh(UIDamageMeterElement element, int rank, int place, RaidMemberDescription member)
    {
        // Activation comes first: OnEnable jumps to the old target, and the row slides from there
        // to the new one.
        element.SceneObject.SetActive(true);
        // Heights run downwards: with cells 40 high, place 2 lies at -80.
        element.Refresh(rank, -grid.Cell.Y * place, member.DamageGiven, HighestDamage);
    }

    /// <summary>Members that are there at the beginning need no announcement.</summary>
    private void CheckNewMember(RaidMemberCollection members)
    {
        foreach (var member in members)
        {
            // Names stay listed until Initialize, so a member who leaves and returns is not
            // announced twice.
            if (memberNameList.Contains(member.AccountName ?? ""))
                continue;
            memberNameList.Add(member.AccountName ?? "");
            if (memberInit)
                UIManager.Instance.GetOrOpenAsync<UIOperator>(static screen => screen.Show("RaidEntrance"));
        }
        memberInit = true;
    }
}

/// <summary>One member. Her row slides to its place, and its bar fills, with the time that passes.</summary>
public sealed class UIDamageMeterElement : Behaviour
{
    /// <summary>
    /// Below this the rest is jumped. Update compares it with a squared distance for the position,
    /// so there it means 0.01 units.
    /// </summary>
    private const float Near = 0.0001f;

    [Bind] public UICharacterCard characterCard = null!;
    [Bind] public Label rankLabel = null!, nameLabel = null!, damageLabel = null!;
    [Bind] public Slider damageBar = null!;
    public float speed = 1;

    private Vector3 targetLocalPosition;
    private float targetGauge;

    public long Damage { get; private set; }

    public long ServerId { get; private set; }

    public int Rank { get; private set; }

    public bool IsInitialized { get; private set; }

    public bool NeedRefresh { get; set; }

    /// <summary>
    /// OnEnable moves the row to its target, which without this would be the origin until the first
    /// Refresh.
    /// </summary>
    protected override void OnCreate() => targetLocalPosition = Transform.LocalPosition;

    protected override void OnEnable() => Transform.LocalPosition = targetLocalPosition;

    public void Clear()
    {
        ServerId = 0;
        Rank = 0;
        Damage = 0;
        IsInitialized = false;
        NeedRefresh = false;
        targetGauge = 0;
        damageBar.Value = 0;
        foreach (var label in new[] { damageLabel, rankLabel, nameLabel })
            label.Text = "";
        SceneObject.SetActive(false);
    }

    public void SetUser(long serverId, long characterId, string name)
    {
        ServerId = serverId;
        IsInitialized = true;
        nameLabel.Text = name;
        characterCard.SetUI(ParcelType.Character, characterId, -1, true, RewardTag.Default);
        SceneObject.SetActive(true);
    }

    public void Refresh(int rank, float height, long damage, long highestDamage)
    {
        Rank = rank;
        Damage = damage;
        NeedRefresh = false;
        rankLabel.Text = ScreenLooks.Localize("Raid_Code_Rank", rank);
        damageLabel.Text = damage.ToString("N0", CultureInfo.InvariantCulture);
        targetLocalPosition = Transform.LocalPosition with { Y = height };
        // While nobody has done damage the bars read full; otherwise 250 against a highest of 1000
        // gives 0.25.
        targetGauge = highestDamage == 0 ? 1 : (float)damage / highestDamage;
    }

    protected override void Update()
    {
        // A share of the remaining way, so the motion slows towards its end; the cap at 1 keeps a
        // long frame from overshooting.
        var step = Math.Min(1, Time.Delta * speed);
        var missing = targetGauge - damageBar.Value;
        damageBar.Value = MathF.Abs(missing) < Near ? targetGauge : damageBar.Value + missing * step;
        var way = targetLocalPosition - Transform.LocalPosition;
        Transform.LocalPosition = way.LengthSquared() < Near ? targetLocalPosition : Transform.LocalPosition + way * step;
    }
}
