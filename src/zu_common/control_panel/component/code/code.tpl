<div w-class="code">
    <div w-class="bar"></div>
    <div w-class="head">
        <span w-class="title">{{it.title}} | </span>
        <zu_common-control_panel-component-button-button title="Run" func="{{it2.click}}"></zu_common-control_panel-component-button-button>
    </div>
    <input id="code" w-class="input" value="{{it.codeTpl}}" />
</div>
