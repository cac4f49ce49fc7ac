namespace Zorv.Accounts { internal static class NamespaceHolder; }
namespace Zorv.Presentation { internal static class NamespaceHolder; }
namespace Zorv.Screens { internal static class NamespaceHolder; }
namespace Zorv.Ui { internal static class NamespaceHolder; }
