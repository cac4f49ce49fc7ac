namespace Zorv.Accounts;

/// <summary>What purchases bring later on.</summary>
public sealed class AccountBillingInfo : IAccountPart
{
    /// <summary>What long-running products gave at this login; null without any, and once the player has seen it.</summary>
    public Dictionary<RewardTag, List<ParcelInfo>>? MonthlyProductRewards { get; set; }

    /// <summary>Some of it found no room, and went to the mailbox.</summary>
    public bool MonthlyProductRewardMailExist { get; set; }

    /// <summary>Year, month and day in eight digits; empty until the player has told it.</summary>
    public string Birth { get; set; } = "";

    /// <summary>The birthday stays: it has come with this login's ticket.</summary>
    public void Forget()
    {
        MonthlyProductRewards = null;
        MonthlyProductRewardMailExist = false;
    }

    public void Sync(AccountAuthResponse answer)
    {
        var rewards = new[]
        {
            (Tag: RewardTag.ProductMonthly, Parcels: answer.MonthlyProductParcel),
            (Tag: RewardTag.ProductWeekly, Parcels: answer.WeeklyProductParcel),
            (Tag: RewardTag.ProductBiweekly, Parcels: answer.BiweeklyProductParcel),
        }.Where(static reward => reward.Parcels is { Count: > 0 })
        .ToDictionary(static reward => reward.Tag, static reward => reward.Parcels!);
        MonthlyProductRewards = rewards.Count > 0 ? rewards : null;
        MonthlyProductRewardMailExist = answer.MonthlyProductMail is { Count: > 0 } || answer.WeeklyProductMail is { Count: > 0 }
            || answer.BiweeklyProductMail is { Count: > 0 };
    }
}
