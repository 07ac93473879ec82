<div w-class="call">
    <div w-class="bar"></div>
    <div w-class="head">
        <span w-class="title">{{it.title}} | </span>
        <zu_common-control_panel-component-button-button title="ON/OFF" func="{{it2.trigger}}"></zu_common-control_panel-component-button-button>
    </div>
    {{if it2.displayFlag}}
    <zu_common-control_panel-component-button-button title="Run" func="{{it2.click}}"></zu_common-control_panel-component-button-button>
    {{for i, type of it.parmTypes}}
    <div w-did="{{i}}" w-class="row"><span w-class="type">{{type}}</span><input id="{{String(i)}}" w-class="input" /></div>
    {{end}}
    {{end}}
</div>
