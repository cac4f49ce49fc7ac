/*
 * Asks the player to confirm healing one student and sends the request. OpenHealPopup stores whom
 * to heal, blocks map input and works out the price from today's number of heals. The OK button
 * only sends; the popup closes when the heal response arrives, after the slots have been
 * refreshed. Closing by either way gives the map its input back.
 */
namespace Zorv.Screens;

/// <summary>Offers to heal a student where her team stands. The day's first ones are free.</summary>
public sealed class HealPopup : Behaviour
{
    [Bind] public Label Desc = null!, CountName = null!, Count = null!;
    [Bind] public RequiredConsumParcel price = null!;
    [Bind] public ZorvButton ButtonX = null!, ButtonOk = null!;

    private UICampaign screen = null!;
    private long echelonEntityId, characterID;

    private static long Used => ZorvAccount.Instance.CampaignInfo.HealsOfToday;

    protected override void OnCreate()
    {
        ButtonX.onClick.Set(Close);
        ButtonOk.onClick.Set(OnClickOk);
    }

    /// <summary>
    /// Listens only while the popup is enabled, so an answer that comes after it was closed isn't
    /// handled here.
    /// </summary>
    protected override void OnEnable() =>
        MessagingSystem.Instance.AttachListener<CampaignHealResponseMessage>(TakeHealed);

    protected override void OnDisable()
    {
        // The messaging system may already be gone when the game shuts down.
        if (MessagingSystem.IsAlive)
            MessagingSystem.Instance.DetachListener<CampaignHealResponseMessage>(TakeHealed);
    }

    public void OpenHealPopup(UICampaign map, long entityId, long serverId)
    {
        screen = map;
        echelonEntityId = entityId;
        characterID = serverId;
        screen.OnCanInput(false);
        var constants = ConstData.StrategyData;
        var costs = Enumerable.Range(0, constants.HealCostAmountLength).Select(constants.HealCostAmount).ToList();
        // Costs of 0, 0, 10, 20, 30 give 2 free heals. After 1 heal the count reads 1/2 free;
        // after 3 it reads 2/3 paid, since 5 - 3 are left of 5 - 2.
        var free = costs.Count(static cost => cost == 0);
        var cost = CampaignService.StarategyMapHealCost(Used);
        Desc.Text = ScreenLooks.Localize(cost == null ? "UI_Map_Heal_None" : "UI_CAMPAIGN_POPUP_HP_RECOVERY_TEXT");
        var isFree = Used < free;
        CountName.Text = ScreenLooks.Localize(isFree ? "UI_CAMPAIGN_POPUP_HP_RECOVERY_COUNT_FREE"
            : "UI_CAMPAIGN_POPUP_HP_RECOVERY_COUNT_COST");
        Count.Text = isFree ? $"{free - Used}/{free}" : $"{Math.Max(0, costs.Count - Used)}/{costs.Count - free}";
        price.SceneObject.SetActive(cost != null);
        // A null cost means no heal is offered: price and OK button are hidden, and the cost list
        // isn't indexed.
        if (cost != null)
            price.SetData(new ParcelInfo(constants.HealCostType, costs[(int)Used]));
        ButtonOk.SceneObject.SetActive(cost != null);
        SceneObject.SetActive(true);
    }

    /// <summary>Stays until the answer comes.</summary>
    private void OnClickOk() => NetworkTaskManager.Send(new CampaignHealNetworkTask
    {
        StageId = screen.Flow.StageInfo!.UniqueId,
        EchelonIndex = echelonEntityId,
        CharacterServerId = characterID,
    });

    private bool TakeHealed(BaseMessage message)
    {
        screen.SetSlot();
        Close();
        return true;
    }

    public void Close()
    {
        if (screen != null)
            screen.OnCanInput(true);
        SceneObject.SetActive(false);
    }
}
