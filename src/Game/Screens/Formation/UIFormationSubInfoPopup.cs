namespace Zorv.Screens;

/// <summary>More about a team, over the formation itself: its leader, and what its supporters bring.</summary>
public sealed class UIFormationSubInfoPopup : Behaviour
{
    private const int leaderTabKey = 0, supportTabKey = 1;

    [Bind] public ZorvButton backButton = null!;
    [Bind] public IntTabController subInfoTab = null!;
    [Bind] public UIFormationLeaderPopup leaderPopup = null!;
    [Bind] public UIFormation_SupportInfoPopup supportInfoPopup = null!;

    private readonly List<CharacterObject> currentSupports = [];
    private long currentLeaderID;

    protected override void OnCreate()
    {
        backButton.onClick.Add(OnClickBack);
        subInfoTab.OnChanged += OnChangedSubInfoTab;
    }

    public void Initialize(UIEchelonInfo ui)
    {
        leaderPopup.Initialize(ui, OnClickBack);
        supportInfoPopup.Initialize(OnClickBack);
    }

    /// <summary>A team without a possible leader shows its supporters, one without supporters its leader.</summary>
    public void Initialize(long leaderID, IReadOnlyCollection<CharacterObject> supports)
    {
        currentLeaderID = leaderID;
        currentSupports.Clear();
        currentSupports.AddRange(supports);
        var tab = supports.Count == 0 ? leaderTabKey : leaderID == 0 ? supportTabKey : subInfoTab.Current;
        subInfoTab.SetTab(tab);
        OnChangedSubInfoTab(true, tab);
    }

    private void OnChangedSubInfoTab(bool on, int key)
    {
        if (!on)
            return;
        leaderPopup.SceneObject.SetActive(key == leaderTabKey);
        supportInfoPopup.SceneObject.SetActive(key != leaderTabKey);
        if (key == leaderTabKey)
            leaderPopup.OpenPopup(currentLeaderID);
        else
            supportInfoPopup.OpenPopup(currentSupports);
    }

    /// <summary>A formation that opens anew begins without it.</summary>
    protected override void OnDisable() => OnClickBack();

    public void OnClickBack() => SceneObject.SetActive(false);
}
