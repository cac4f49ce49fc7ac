namespace Zorv.LocalServer.Tests;

/// <summary>Visits to the schools: where most students are.</summary>
internal sealed class School : Habit
{
    public override OpenConditionContent Content => OpenConditionContent.Academy;

    public override void UseTickets()
    {
        Player.Do<AcademyGetInfoNetworkTask>();
        while (Account.GetCurrentCurrency(CurrencyTypes.AcademyTicket) > 0 && Liveliest() is > 0 and var zone)
            Player.Do<AcademyAttendScheduleNetworkTask>(task => task.SelectedZoneId = zone);
    }

    private static long Liveliest() => DataManager.GetTable<AcademyZoneExcelTable>().Rows().Select(static row => row.Id)
        .Where(Account.AcademyInfo.CanAttendZoneSchecule)
        .OrderByDescending(static zone => Account.AcademyInfo.FindZoneVisitors(zone)?.Count ?? 0).FirstOrDefault();
}
